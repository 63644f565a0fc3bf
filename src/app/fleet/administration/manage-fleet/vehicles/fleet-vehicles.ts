import { FieldColumn } from '@app/blocks/data-grid/column';
import { FleetFormComponent } from '@app/components/fleet-form/fleet-form.component';
import { FleetRow } from '@app/components/fleet-form/vehicle-entry';
import { vehicleRegister } from '@app/components/fleet-form/vehicle-list';

export const vehicleColumns: FieldColumn<FleetRow>[] = [
  { field: 'plateNo', title: 'Plate No' },
  { field: 'imeiNo', title: 'Imei Number' },
  { field: 'iconUrl', title: 'Icon' },
  { field: 'odometer', title: 'Odometer', kind: 'number' },
  { field: 'model', title: 'Model' },
  { field: 'make', title: 'Make' },
];

export const fleetVehicles = () => vehicleRegister({ columns: vehicleColumns, form: FleetFormComponent });
