import { Component, inject, input } from '@angular/core';
import { pattern } from '@angular/forms/signals';
import { anySuccess } from '@app/blocks/server-actions';
import { recordForm } from '@app/blocks/record-form/record-form';
import { recordParts } from '@app/blocks/record-form/record-parts';
import { serverPaths } from '@app/services/server/server-paths';
import { post } from '@app/services/server/request';
import { Session } from '@app/services/session/session';
import { getSchoolIds } from '../../school';
import { Gate } from '../gate';

/** Form to add or edit a gate. */
@Component({
  selector: 'app-gate-additional',
  imports: [recordParts],
  template: `
    @let entries = gateForm.entries;
    <app-record-form popup noun="gate" [record]="gateForm">
      <app-input label="Name" [formField]="entries.gateName" />
      <app-input label="Location" [formField]="entries.location" />
      <app-input label="Description" [formField]="entries.description" />
      <app-input label="Device IMEI" inputmode="numeric" [formField]="entries.deviceimei" />
    </app-record-form>
  `,
})
export class GateAdditionalComponent {
  private readonly schoolIds = getSchoolIds(inject(Session).user());

  /** The gate to edit, or `undefined` when adding one. */
  readonly value = input<Gate>();

  protected readonly gateForm = recordForm({
    editedRecord: this.value,
    defaults: () => ({ gateName: '', location: '', description: '', deviceimei: '' }),
    allowMissingStoredValues: true,
    optionalFields: ['location', 'description', 'deviceimei'],
    rules: ({ deviceimei }) => pattern(deviceimei, /^\d{15}$/, { message: 'Please enter 15 digits' }),
    request: (entries, editedGate) => {
      const gate = { ...this.schoolIds, ...entries };
      if (!editedGate) return post(serverPaths.gateAddition, gate);
      return post(serverPaths.gateUpdate, { ...gate, gateid: String(editedGate.gateid) });
    },
    successResponse: anySuccess({ message: 'Gate Details Added Successfully' }),
    optionsWhenEditing: { successResponse: anySuccess({ message: 'Gate Details Updated Successfully' }) },
  });
}
