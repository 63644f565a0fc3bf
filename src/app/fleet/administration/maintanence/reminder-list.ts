import { inject } from '@angular/core';
import { CardLook } from '@app/blocks/card/card-list.component';
import { FieldColumn } from '@app/blocks/data-grid/column';
import { Latest } from '@app/services/latest';
import { recordSection } from '../manage-fleet/record-section';
import { MaintanenceFormComponent } from './maintanence-form.component';
import { Reminder, ReminderDeletion, reminderDeletion } from './reminder';

const columns = (typeTitle: string): FieldColumn<Reminder>[] => [
  { field: 'plateNo', title: 'Plate No' },
  { field: 'type', title: typeTitle },
  { field: 'emailId', title: 'E-Mail ID' },
  { field: 'toDate', title: 'Valid Till', kind: 'date' },
  { field: 'state', title: 'Status' },
];

export const gridColumns = columns('Alert Type');
export const fileColumns = columns('AlertType');

/** What can be done with the reminders, and how they look on a phone. */
export function reminderSection(records: Latest<readonly Reminder[]>) {
  const deletion = inject(ReminderDeletion);
  const { actions, edit } = recordSection<Reminder>({
    form: MaintanenceFormComponent,
    records,
    ask: reminderDeletion,
    delete: reminder => deletion.delete(reminder),
  });
  const card: CardLook<Reminder> = { heading: 'plateNo', empty: { text: '-NA-', also: [0, false, ','] }, press: edit };
  return { actions, card };
}
