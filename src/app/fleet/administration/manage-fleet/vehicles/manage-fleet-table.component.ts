import { Component } from '@angular/core';
import { pdfFile, excelFile } from '@app/blocks/grid-export';
import { ListPage } from '@app/blocks/list-page/list-page.component';
import { createFleetVehicleTable, vehicleColumns } from './fleet-vehicles';

/** The company's vehicles as a table, for desktops. */
@Component({
  selector: 'app-manage-fleet-table',
  imports: [ListPage],
  template: `<app-list-page heading="Vehicles" [table]="table" />`,
})
export class ManageFleetTableComponent {
  protected readonly table = {
    ...createFleetVehicleTable(),
    exports: [excelFile('Reports', vehicleColumns), pdfFile('Manage Fleets', vehicleColumns)],
  };
}
