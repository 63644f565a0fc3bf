import { inject } from '@angular/core';
import { FieldColumn } from '@app/blocks/data-grid/column';
import { register } from '@app/blocks/list-page/register';
import { FleetFormComponent } from '@app/components/fleet-form/fleet-form.component';
import { vehicleDeletion, VehicleDeletion } from '@app/components/fleet-form/vehicle-deletion';
import { FleetRow } from '@app/components/fleet-form/vehicle-entry';
import { latest } from '@app/services/latest';
import { get, segments } from '@app/services/server/request';
import { Server } from '@app/services/server/server';
import { Rights } from '@app/services/session/rights';
import { Session } from '@app/services/session/session';

export const vehicleColumns: FieldColumn<FleetRow>[] = [
  { field: 'plateNo', title: 'Plate No' },
  { field: 'imeiNo', title: 'Imei Number' },
  { field: 'iconUrl', title: 'Icon' },
  { field: 'odometer', title: 'Odometer', width: 130, kind: 'number' },
  { field: 'model', title: 'Model' },
  { field: 'make', title: 'Make' },
];

export function vehicleRegister() {
  const deletion = inject(VehicleDeletion);
  const rights = inject(Rights);
  const server = inject(Server);
  const session = inject(Session);

  const rows = latest(() => {
    const { companyId, userId } = session.user();
    return server.list<FleetRow>(get(`/api/vts/company/assets/info${segments(companyId, userId)}`));
  }, []);
  return register<FleetRow>({
    rows,
    none: 'No vehicles',
    columns: vehicleColumns,
    form: FleetFormComponent,
    removal: {
      when: () => rights.may('Delete'),
      ask: vehicleDeletion,
      missing: 'Please select a row to Delete',
      run: async vehicle => (await deletion.delete(vehicle)).isOutdated,
    },
    card: { heading: 'plateNo', empty: { text: '-NA-', also: [0, false] } },
  });
}
