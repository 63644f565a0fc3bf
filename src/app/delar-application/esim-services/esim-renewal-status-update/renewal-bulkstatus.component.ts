import { Component, inject, input } from '@angular/core';
import { Popup } from '@app/blocks/popup/popup';
import { recordForm } from '@app/blocks/record-form/record-form';
import { post } from '@app/services/server/request';
import { formatDeviceCount } from '../../shared/cards/device-count';
import {
  buildStatusChange,
  buildStatusFormOptions,
  StatusFormComponent,
} from '../../shared/cards/status-form.component';
import { maxDaysSinceRenewal } from './add-esim-renewal-status-update.component';

/** Popup for saving the same renewal status for several cards. It closes even if the server refuses the change. */
@Component({
  selector: 'app-renewal-bulkstatus',
  imports: [StatusFormComponent],
  template: `<app-status-form [record]="statusForm" [devices]="formatDeviceCount(cards())" />`,
})
export class RenewalBulkstatusComponent {
  readonly popup = inject<Popup<string>>(Popup);

  readonly value = input.required<readonly { iccidno: string; createdby: string; renewalno: string }[]>();
  protected readonly cards = this.value;

  protected readonly formatDeviceCount = formatDeviceCount;
  protected readonly statusForm = recordForm({
    ...buildStatusFormOptions(maxDaysSinceRenewal),
    request: entries =>
      post(
        '/esim/saveEsimBulkRenewalStatus',
        this.cards().map(card => ({ ...card, ...buildStatusChange(entries) })),
      ),
    successResponse: 'Esim Renewal Status Saved Successfully',
    skipRetryConfirmation: true,
    afterRefusal: () => this.popup.close(),
  });
}
