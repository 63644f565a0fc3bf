import { inject, InputSignal, Type } from '@angular/core';
import { FieldColumn } from '@app/blocks/data-grid/column';
import { crudTable } from '@app/blocks/list-page/crud-table';
import { listResource } from '@app/services/server-resource';
import { Rights } from '@app/services/session/rights';
import { Session } from '@app/services/session/session';
import { FleetWay } from './fleet-way';
import { deletionQuestion, createVehicleDeletion } from './vehicle-deletion';
import { FleetRow, unread } from './vehicle-entry';

interface VehicleTableOptions {
  columns: FieldColumn<FleetRow>[];
  form: Type<{ value: InputSignal<FleetRow | undefined> }>;
}

/** Creates the table of a company's vehicles, where users add, edit and delete them. */
export function vehicleRegister({ columns, form }: VehicleTableOptions) {
  const rights = inject(Rights);
  const session = inject(Session);
  const config = inject(FleetWay);

  return crudTable<FleetRow>({
    rows: listResource<FleetRow>(() => config.vehicles(session.user())),
    key: 'vin',
    emptyMessage: 'No vehicles',
    emptyCells: { text: '----No Data----', alsoEmpty: [0, unread] },
    columns,
    form,
    removal: {
      when: () => rights.can('Delete'),
      ask: deletionQuestion,
      noRowMessage: 'Please select a row to Delete',
      deletion: createVehicleDeletion(),
    },
    card: { headingField: 'plateNo', emptyCells: { text: '-NA-', alsoEmpty: [0, false, unread] } },
  });
}
