import { Component } from '@angular/core';
import { pdf, sheet } from '@app/blocks/grid-export';
import { ListPage } from '@app/blocks/list-page/list-page.component';
import { vehicleColumns, vehicleSection } from './vehicle-list';

/** The company's vehicles. */
@Component({
  selector: 'app-manage-fleet-table',
  imports: [ListPage],
  template: `
    <app-list-page
      heading="Vehicles"
      none="No vehicles"
      [rows]="section.vehicles"
      [columns]="columns"
      [card]="section.card"
      [actions]="section.actions"
      [exports]="exports"
      [empty]="{ text: '----No Data----', also: [0] }"
    />
  `,
})
export class ManageFleetTableComponent {
  protected readonly section = vehicleSection();
  protected readonly columns = vehicleColumns;
  protected readonly exports = [sheet('Reports', vehicleColumns), pdf('Manage Fleets', vehicleColumns)];
}
