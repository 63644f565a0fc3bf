import { inject, InputSignal, Type } from '@angular/core';
import { FieldColumn } from '@app/blocks/data-grid/column';
import { crudTable } from '@app/blocks/list-page/crud-table';
import { listResource } from '@app/services/server-resource';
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

  return crudTable<FleetRow>({
    rows: listResource<FleetRow>(() => way.vehicles(session.user())),
    key: 'vin',
    emptyMessage: 'No vehicles',
    emptyCells: { text: '----No Data----', alsoEmpty: [0, unread] },
    columns,
    form,
    removal: {
      when: () => rights.can('Delete'),
      ask: deletionQuestion,
      noRowMessage: 'Please select a row to Delete',
      deletion: vehicleDeletion(),
    },
    card: { headingField: 'plateNo', emptyCells: { text: '-NA-', alsoEmpty: [0, false, unread] } },
  });
}
