import { inject } from '@angular/core';
import { FieldColumn } from '@app/blocks/data-grid/column';
import { register } from '@app/blocks/list-page/register';
import { Latest } from '@app/services/latest';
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

export function reminderRegister(rows: Latest<readonly Reminder[]>) {
  const rights = inject(Rights);
  return register<Reminder>({
    rows,
    key: 'eventId',
    none: 'No reminders',
    columns: columns('Alert Type'),
    form: MaintanenceFormComponent,
    removal: {
      when: () => rights.may('Delete'),
      ask: deletionQuestion,
      deletion: reminderDeletion(),
    },
    card: { heading: 'plateNo', empty: { text: '-NA-', also: [0, false, ','] } },
  });
}
