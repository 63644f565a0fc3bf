import { Component, inject, input } from '@angular/core';
import { readonly } from '@angular/forms/signals';
import { recordForm } from '@app/blocks/record-form/record-form';
import { recordParts } from '@app/blocks/record-form/record-parts';
import { DealerSession } from '@app/services/session/dealer-session';
import { ServiceStatus, ServiceStatuses } from './service-statuses';

/** Records that a requested service has been carried out for one device. */
@Component({
  selector: 'app-extend-comment',
  imports: [recordParts],
  template: `
    <app-record-form
      popup
      size="small"
      [heading]="serviceStatuses().heading"
      [subject]="value().imei"
      [record]="status"
    >
      <app-input [label]="serviceStatuses().asked" [formField]="status.entries.validityperiod" />
      <app-input label="Comment" [lines]="2" [formField]="status.entries.comment" />
    </app-record-form>
  `,
})
export class ExtendCommentComponent {
  private readonly user = inject(DealerSession).dealer.userId;

  readonly serviceStatuses = input.required<ServiceStatuses>();
  readonly value = input.required<ServiceStatus>();

  protected readonly status = recordForm({
    record: this.value,
    defaults: () => ({ validityperiod: '', comment: '' }),
    fromRecord: () => ({ comment: '' }),
    rules: ({ validityperiod }) => readonly(validityperiod),
    validate: ({ validityperiod }) => !validityperiod && 'This request has no validity period',
    disableUntilValid: true,
    request: ({ comment }) => this.serviceStatuses().saveOne(this.value(), comment, this.user),
    successResponse: () => this.serviceStatuses().savedOne ?? this.serviceStatuses().saved,
  });
}
