import { FieldColumn } from '@app/blocks/data-grid/column';
import { FleetFormComponent } from '@app/components/fleet-form/fleet-form.component';
import { VehicleRow } from '@app/components/fleet-form/vehicle-form-value';
import { createVehicleTable } from '@app/components/fleet-form/vehicle-table';

export const vehicleColumns: FieldColumn<VehicleRow>[] = [
  { field: 'plateNo', title: 'Plate No' },
  { field: 'imeiNo', title: 'Imei Number' },
  { field: 'iconUrl', title: 'Icon' },
  { field: 'odometer', title: 'Odometer', kind: 'number' },
  { field: 'model', title: 'Model' },
  { field: 'make', title: 'Make' },
];

/** Creates a table for adding, editing and deleting the company's vehicles. */
export const createFleetVehicleTable = () => createVehicleTable({ columns: vehicleColumns, form: FleetFormComponent });
