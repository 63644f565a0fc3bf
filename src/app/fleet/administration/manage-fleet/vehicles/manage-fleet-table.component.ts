import { Component } from '@angular/core';
import { pdf, sheet } from '@app/blocks/grid-export';
import { ListPage } from '@app/blocks/list-page/list-page.component';
import { vehicleColumns, vehicleRegister } from './vehicle-list';

/** The company's vehicles. */
@Component({
  selector: 'app-manage-fleet-table',
  imports: [ListPage],
  template: `<app-list-page heading="Vehicles" [of]="table" />`,
})
export class ManageFleetTableComponent {
  protected readonly table = {
    ...vehicleRegister(),
    empty: { text: '----No Data----', also: [0] },
    exports: [sheet('Reports', vehicleColumns), pdf('Manage Fleets', vehicleColumns)],
  };
}
