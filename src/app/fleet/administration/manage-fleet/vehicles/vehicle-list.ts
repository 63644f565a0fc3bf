import { inject } from '@angular/core';
import { CardLook } from '@app/blocks/card/card-list.component';
import { FieldColumn } from '@app/blocks/data-grid/column';
import { FleetFormComponent } from '@app/components/fleet-form/fleet-form.component';
import { vehicleDeletion, VehicleDeletion } from '@app/components/fleet-form/vehicle-deletion';
import { FleetRow } from '@app/components/fleet-form/vehicle-entry';
import { latest } from '@app/services/latest';
import { get, segments } from '@app/services/server/request';
import { Server } from '@app/services/server/server';
import { Session } from '@app/services/session/session';
import { recordSection } from '../record-section';

export const vehicleColumns: FieldColumn<FleetRow>[] = [
  { field: 'plateNo', title: 'Plate No' },
  { field: 'imeiNo', title: 'Imei Number' },
  { field: 'iconUrl', title: 'Icon' },
  { field: 'odometer', title: 'Odometer', width: 130, kind: 'number' },
  { field: 'model', title: 'Model' },
  { field: 'make', title: 'Make' },
];

/** The company's vehicles, what can be done with them, and how they look on a phone. */
export function vehicleSection() {
  const deletion = inject(VehicleDeletion);
  const server = inject(Server);
  const session = inject(Session);

  const vehicles = latest(() => {
    const { companyId, userId } = session.user();
    return server.list<FleetRow>(get(`/api/vts/company/assets/info${segments(companyId, userId)}`));
  }, []);
  const { actions, edit } = recordSection<FleetRow>({
    form: FleetFormComponent,
    records: vehicles,
    ask: vehicleDeletion,
    missing: 'Please select a row to Delete',
    delete: async vehicle => (await deletion.delete(vehicle)).isOutdated,
  });
  const card: CardLook<FleetRow> = { heading: 'plateNo', empty: { text: '-NA-', also: [0, false] }, press: edit };
  return { vehicles, actions, card };
}
