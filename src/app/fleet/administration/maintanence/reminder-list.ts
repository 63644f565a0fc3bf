import { inject } from '@angular/core';
import { FieldColumn } from '@app/blocks/data-grid/column';
import { crudTable } from '@app/blocks/list-page/crud-table';
import { ServerResource } from '@app/services/server-resource';
import { Rights } from '@app/services/session/rights';
import { MaintanenceFormComponent } from './maintanence-form.component';
import { createReminderDeletion, deletionQuestion, emptyEmailList, Reminder } from './reminder';

/** Builds the columns for both the list and its exports. Only the title of the alert type column differs. */
const buildColumns = ({ alertTypeTitle }: { alertTypeTitle: string }): FieldColumn<Reminder>[] => [
  { field: 'plateNo', title: 'Plate No' },
  { field: 'type', title: alertTypeTitle },
  { field: 'emailId', title: 'E-Mail ID' },
  { field: 'toDate', title: 'Valid Till', kind: 'date' },
  { field: 'state', title: 'Status' },
];

export const exportColumns = buildColumns({ alertTypeTitle: 'AlertType' });

/** Creates a table for adding, editing and deleting the company's reminders. */
export function createReminderTable(rows: ServerResource<readonly Reminder[]>) {
  const rights = inject(Rights);
  return crudTable<Reminder>({
    rows,
    key: 'eventId',
    emptyMessage: 'No reminders',
    columns: buildColumns({ alertTypeTitle: 'Alert Type' }),
    form: MaintanenceFormComponent,
    removal: {
      when: () => rights.can('Delete'),
      confirmation: deletionQuestion,
      deletion: createReminderDeletion(),
    },
    card: { headingField: 'plateNo', emptyCells: { text: '-NA-', alsoEmpty: [0, false, emptyEmailList] } },
  });
}
