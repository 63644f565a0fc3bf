import { Component, inject, input } from '@angular/core';
import { requireDateRange } from '@app/blocks/form/days';
import { Editable, ifExisting, recordForm } from '@app/blocks/record-form/record-form';
import { recordParts } from '@app/blocks/record-form/record-parts';
import { withoutEmptyValues } from '@app/services/missing-values';
import { post } from '@app/services/server/request';
import { Session } from '@app/services/session/session';
import { getCompanyIds } from '../../school';
import { createDateDeletion } from '../date-deletion';
import { SchoolDate } from '../school-date';

const typeDescriptions: Record<string, string> = {
  Enable: 'Enable (school is open)',
  Disable: 'Disable (school is closed)',
};

/** Form to add or edit a date range with a special rule, e.g. that the school is closed. */
@Component({
  selector: 'app-enable-additional',
  imports: [recordParts],
  template: `
    @let entries = daysForm.entries;
    <app-record-form popup noun="school days" [record]="daysForm">
      <app-choice-field label="Type" [choices]="types" [textOf]="describeType" [formField]="entries.type" />
      <app-input label="First day" type="date" [formField]="entries.fromDate" />
      <app-input label="Last day" type="date" [formField]="entries.toDate" />
      <app-input label="Reason" [formField]="entries.reason" />
    </app-record-form>
  `,
})
export class EnableAdditionalComponent {
  private readonly user = inject(Session).user();

  /** The date range to edit, or `undefined` when adding one. */
  readonly value = input<Editable<SchoolDate>>();

  protected readonly types = ['Enable', 'Disable', 'Notification Send', 'Notification Not Send'];
  protected readonly describeType = (type: string) => typeDescriptions[type] ?? type;

  protected readonly daysForm = recordForm({
    editedRecord: () => ifExisting(this.value()),
    defaults: () => ({ type: '', fromDate: '', toDate: '', reason: '' }),
    allowMissingStoredValues: true,
    rules: ({ fromDate, toDate }) => requireDateRange(fromDate, toDate),
    request: ({ type, reason, fromDate, toDate }, editedDays) => {
      if (editedDays) {
        const changedDays = { id: editedDays.id, fromDate, toDate, type, reason };
        return post('/schoolEnableDisable/updateschooldisabledate', withoutEmptyValues(changedDays));
      }
      const newDays = {
        ...getCompanyIds(this.user),
        schoolDateType: type,
        schoolDateReason: reason,
        fromDate,
        toDate,
        mode: 'New',
      };
      return post('/schoolEnableDisable/addschooldisabledate', withoutEmptyValues(newDays));
    },
    successResponse: { Success: 'Added succesfully' },
    optionsWhenEditing: { successResponse: 'Updated Successfully' },
    showMessageAs: 'toast',
    removal: {
      confirmation: { header: 'Delete', message: 'Are you sure you want to delete!' },
      deletion: createDateDeletion(),
    },
  });
}
