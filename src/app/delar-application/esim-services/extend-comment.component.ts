import { Component, inject, input } from '@angular/core';
import { readonly } from '@angular/forms/signals';
import { recordForm } from '@app/blocks/record-form/record-form';
import { recordParts } from '@app/blocks/record-form/record-parts';
import { DealerSession } from '@app/services/session/dealer-session';
import { ServiceStatus, ServiceStatusList } from './service-statuses';

/** Popup for marking a requested service as completed for a single device. */
@Component({
  selector: 'app-extend-comment',
  imports: [recordParts],
  template: `
    <app-record-form
      popup
      size="small"
      [heading]="statusList().heading"
      [subject]="service().imei"
      [record]="statusForm"
    >
      <app-input [label]="statusList().validityLabel" [formField]="statusForm.entries.validityperiod" />
      <app-input label="Comment" [lines]="2" [formField]="statusForm.entries.comment" />
    </app-record-form>
  `,
})
export class ExtendCommentComponent {
  private readonly userId = inject(DealerSession).dealer.userId;

  readonly statusList = input.required<ServiceStatusList>();
  readonly value = input.required<ServiceStatus>();
  protected readonly service = this.value;

  protected readonly statusForm = recordForm({
    editedRecord: this.service,
    defaults: () => ({ validityperiod: '', comment: '' }),
    // The user enters a new comment instead of editing the stored one.
    fromRecord: () => ({ comment: '' }),
    rules: ({ validityperiod }) => readonly(validityperiod),
    validate: ({ validityperiod }) => (validityperiod ? undefined : 'This request has no validity period'),
    disableUntilValid: true,
    request: ({ comment }) => this.statusList().buildSaveRequest(this.service(), comment, this.userId),
    successResponse: () => this.statusList().successResponseForOne ?? this.statusList().successText,
  });
}
