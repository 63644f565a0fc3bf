import { inject, InputSignal, Type } from '@angular/core';
import { FieldColumn } from '@app/blocks/data-grid/column';
import { crudTable } from '@app/blocks/list-page/crud-table';
import { listResource } from '@app/services/server-resource';
import { Rights } from '@app/services/session/rights';
import { Session } from '@app/services/session/session';
import { FleetConfig } from './fleet-config';
import { deletionQuestion, createVehicleDeletion } from './vehicle-deletion';
import { VehicleRow, emptyReading } from './vehicle-form-value';

interface VehicleTableOptions {
  columns: FieldColumn<VehicleRow>[];
  form: Type<{ value: InputSignal<VehicleRow | undefined> }>;
}

/** Creates a table for adding, editing and deleting a company's vehicles. */
export function createVehicleTable({ columns, form }: VehicleTableOptions) {
  const rights = inject(Rights);
  const session = inject(Session);
  const config = inject(FleetConfig);

  return crudTable<VehicleRow>({
    rows: listResource<VehicleRow>(() => config.buildVehiclesRequest(session.user())),
    key: 'vin',
    emptyMessage: 'No vehicles',
    emptyCells: { text: '----No Data----', alsoEmpty: [0, emptyReading] },
    columns,
    form,
    removal: {
      when: () => rights.can('Delete'),
      confirmation: deletionQuestion,
      noRowMessage: 'Please select a row to Delete',
      deletion: createVehicleDeletion(),
    },
    card: { headingField: 'plateNo', emptyCells: { text: '-NA-', alsoEmpty: [0, false, emptyReading] } },
  });
}
