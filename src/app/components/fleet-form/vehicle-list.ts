import { inject, InputSignal, Type } from '@angular/core';
import { FieldColumn } from '@app/blocks/data-grid/column';
import { register } from '@app/blocks/list-page/register';
import { listed } from '@app/services/latest';
import { Rights } from '@app/services/session/rights';
import { Session } from '@app/services/session/session';
import { FleetWay } from './fleet-way';
import { deletionQuestion, vehicleDeletion } from './vehicle-deletion';
import { FleetRow, unread } from './vehicle-entry';

interface VehicleList {
  columns: FieldColumn<FleetRow>[];
  form: Type<{ value: InputSignal<FleetRow | undefined> }>;
}

/** The vehicles of a company. */
export function vehicleRegister({ columns, form }: VehicleList) {
  const rights = inject(Rights);
  const session = inject(Session);
  const way = inject(FleetWay);

  return register<FleetRow>({
    rows: listed<FleetRow>(() => way.vehicles(session.user())),
    key: 'vin',
    none: 'No vehicles',
    empty: { text: '----No Data----', also: [0, unread] },
    columns,
    form,
    removal: {
      when: () => rights.may('Delete'),
      ask: deletionQuestion,
      missing: 'Please select a row to Delete',
      deletion: vehicleDeletion(),
    },
    card: { heading: 'plateNo', empty: { text: '-NA-', also: [0, false, unread] } },
  });
}
