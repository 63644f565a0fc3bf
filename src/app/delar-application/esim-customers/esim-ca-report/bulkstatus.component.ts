import { Component, input } from '@angular/core';
import { recordForm } from '@app/blocks/record-form/record-form';
import { post } from '@app/services/server/request';
import { formatDeviceCount } from '../../shared/cards/device-count';
import {
  buildStatusChange,
  buildStatusFormOptions,
  StatusFormComponent,
} from '../../shared/cards/status-form.component';

/** Records the same activation status for several cards. */
@Component({
  selector: 'app-bulkstatus',
  imports: [StatusFormComponent],
  template: `<app-status-form [record]="status" [devices]="deviceCount(value())" />`,
})
export class BulkstatusComponent {
  readonly value = input.required<readonly { iccidno: string; createdby: string }[]>();

  protected readonly deviceCount = formatDeviceCount;
  protected readonly status = recordForm({
    ...buildStatusFormOptions(7),
    request: entries =>
      post(
        '/esim/saveEsimBulkCAStatus',
        this.value().map(card => ({ ...card, ...buildStatusChange(entries) })),
      ),
    successResponse: { 'Esim CA Status Saved Successfully': '' },
    retryWithoutAsking: true,
  });
}
