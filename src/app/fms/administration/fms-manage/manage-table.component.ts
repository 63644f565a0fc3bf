import { Component } from '@angular/core';
import { FieldColumn } from '@app/blocks/data-grid/column';
import { pdfFile, excelFile } from '@app/blocks/grid-export';
import { ListPage } from '@app/blocks/list-page/list-page.component';
import { VehicleRow } from '@app/components/fleet-form/vehicle-form-value';
import { createVehicleTable } from '@app/components/fleet-form/vehicle-table';
import { AddManageFormComponent, haulierFleetConfigProvider } from './add-manage-form.component';

const columns: FieldColumn<VehicleRow>[] = [
  { field: 'plateNo', title: 'Vehicle Number' },
  { field: 'odometer', title: 'Vehicle Odometer', kind: 'number' },
  { field: 'iconUrl', title: 'Vehicle Type' },
];

/** Table of a haulier's vehicles. */
@Component({
  selector: 'app-manage-table',
  imports: [ListPage],
  providers: [haulierFleetConfigProvider],
  template: `<app-list-page heading="Vehicles" [table]="table" />`,
})
export class ManageTableComponent {
  protected readonly table = {
    ...createVehicleTable({ columns, form: AddManageFormComponent }),
    exports: [excelFile('Manage Report', columns), pdfFile('Manage Report', columns)],
  };
}
