import { Component } from '@angular/core';
import { ListPage } from '@app/blocks/list-page/list-page.component';
import { vehicleColumns, vehicleSection } from './vehicle-list';

/** The company's vehicles on a phone. */
@Component({
  selector: 'app-manage-fleet-card',
  imports: [ListPage],
  template: `
    <app-list-page
      heading="Vehicles"
      none="No vehicles"
      [rows]="section.vehicles"
      [columns]="columns"
      [card]="section.card"
      [actions]="section.actions"
    />
  `,
})
export class ManageFleetCardComponent {
  protected readonly section = vehicleSection();
  protected readonly columns = vehicleColumns;
}
