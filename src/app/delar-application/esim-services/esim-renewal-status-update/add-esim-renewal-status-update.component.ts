import { Component, input } from '@angular/core';
import { recordForm } from '@app/blocks/record-form/record-form';
import { post } from '@app/services/server/request';
import { CardStage, StagedDevice } from '../../shared/cards/card-stages';
import {
  buildStatusChange,
  buildStatusFormOptions,
  StatusFormComponent,
  toCardStatus,
} from '../../shared/cards/status-form.component';

/** Records that a device's card has been renewed. */
@Component({
  selector: 'app-add-esim-renewal-status-update',
  imports: [StatusFormComponent],
  template: `<app-status-form [record]="status" [devices]="value().imei" />`,
})
export class AddEsimRenewalStatusUpdateComponent {
  readonly value = input.required<StagedDevice>();
  readonly renewal = input.required<CardStage>();

  protected readonly status = recordForm({
    ...buildStatusFormOptions(30),
    record: this.value,
    fromRecord: toCardStatus,
    request: entries => {
      const { iccidno1: iccidno, createdby } = this.value();
      const renewalno = String(this.renewal());
      return post('/esim/saveEsimRenewalStatus', { renewalno, iccidno, ...buildStatusChange(entries), createdby });
    },
    successResponse: 'Esim Renewal Status Saved Successfully',
  });
}
