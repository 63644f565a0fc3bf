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

/** The renewal date can be at most this many days in the past. */
export const maxDaysSinceRenewal = 30;

/** Popup for saving the renewal status of a single card. */
@Component({
  selector: 'app-add-esim-renewal-status-update',
  imports: [StatusFormComponent],
  template: `<app-status-form [record]="statusForm" [devices]="device().imei" />`,
})
export class AddEsimRenewalStatusUpdateComponent {
  readonly value = input.required<StagedDevice>();
  protected readonly device = this.value;
  readonly renewal = input.required<CardStage>();
  private readonly renewalNumber = this.renewal;

  protected readonly statusForm = recordForm({
    ...buildStatusFormOptions(maxDaysSinceRenewal),
    editedRecord: this.device,
    fromRecord: toCardStatus,
    request: entries => {
      // The server expects `createdby` to be the user who created the service request, not the current user.
      const { iccidno1, createdby: requestCreator } = this.device();
      return post('/esim/saveEsimRenewalStatus', {
        renewalno: String(this.renewalNumber()),
        iccidno: iccidno1,
        ...buildStatusChange(entries),
        createdby: requestCreator,
      });
    },
    successResponse: 'Esim Renewal Status Saved Successfully',
  });
}
