import { Component, input } from '@angular/core';
import { recordForm } from '@app/blocks/record-form/record-form';
import { noMessage } from '@app/blocks/server-actions';
import { post } from '@app/services/server/request';
import { formatDeviceCount } from '../../shared/cards/device-count';
import {
  buildStatusChange,
  buildStatusFormOptions,
  StatusFormComponent,
} from '../../shared/cards/status-form.component';
import { maxDaysSinceActivation } from '../requested-device';

/** Records the same activation date and status for several SIM cards at once. */
@Component({
  selector: 'app-bulkstatus',
  imports: [StatusFormComponent],
  template: `<app-status-form [record]="statusForm" [devices]="formatDeviceCount(cards())" />`,
})
export class BulkstatusComponent {
  readonly value = input.required<readonly { iccidno: string; createdby: string }[]>();
  protected readonly cards = this.value;

  protected readonly formatDeviceCount = formatDeviceCount;
  protected readonly statusForm = recordForm({
    ...buildStatusFormOptions(maxDaysSinceActivation),
    request: entries =>
      post(
        '/esim/saveEsimBulkCAStatus',
        this.cards().map(card => ({ ...card, ...buildStatusChange(entries) })),
      ),
    successResponse: { 'Esim CA Status Saved Successfully': noMessage },
    skipRetryConfirmation: true,
  });
}
