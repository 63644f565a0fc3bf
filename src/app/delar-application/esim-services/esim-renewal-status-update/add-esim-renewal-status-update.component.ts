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

/** The back office can record a renewal up to this many days after its date. */
export const maxDaysSinceRenewal = 30;

/** Records that a device's card has been renewed. */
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
      // The server expects `createdby` to be whoever created the service request, not the current user.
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
