import { inject } from '@angular/core';
import { FieldColumn } from '@app/blocks/data-grid/column';
import { crudTable } from '@app/blocks/list-page/crud-table';
import { ServerResource } from '@app/services/server-resource';
import { Rights } from '@app/services/session/rights';
import { MaintanenceFormComponent } from './maintanence-form.component';
import { deletionQuestion, Reminder, reminderDeletion } from './reminder';

const columns = (typeTitle: string): FieldColumn<Reminder>[] => [
  { field: 'plateNo', title: 'Plate No' },
  { field: 'type', title: typeTitle },
  { field: 'emailId', title: 'E-Mail ID' },
  { field: 'toDate', title: 'Valid Till', kind: 'date' },
  { field: 'state', title: 'Status' },
];

export const fileColumns = columns('AlertType');

export function reminderRegister(rows: ServerResource<readonly Reminder[]>) {
  const rights = inject(Rights);
  return crudTable<Reminder>({
    rows,
    key: 'eventId',
    emptyMessage: 'No reminders',
    columns: columns('Alert Type'),
    form: MaintanenceFormComponent,
    removal: {
      when: () => rights.can('Delete'),
      confirmation: deletionQuestion,
      deletion: reminderDeletion(),
    },
    card: { headingField: 'plateNo', emptyCells: { text: '-NA-', alsoEmpty: [0, false, ','] } },
  });
}
