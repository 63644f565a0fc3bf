import { Component, input } from '@angular/core';
import { recordForm } from '@app/blocks/record-form/record-form';
import { post } from '@app/services/server/request';
import {
  buildStatusChange,
  buildStatusFormOptions,
  StatusFormComponent,
  toCardStatus,
} from '../../shared/cards/status-form.component';
import { maxDaysSinceActivation, RequestedDevice } from '../requested-device';

/** Records the activation date and status of a device's SIM card. */
@Component({
  selector: 'app-add-esim-ca-status-update',
  imports: [StatusFormComponent],
  template: `<app-status-form [record]="statusForm" [devices]="device().imei" />`,
})
export class AddEsimCaStatusUpdateComponent {
  readonly value = input.required<RequestedDevice>();
  protected readonly device = this.value;

  protected readonly statusForm = recordForm({
    ...buildStatusFormOptions(maxDaysSinceActivation),
    editedRecord: this.device,
    fromRecord: toCardStatus,
    request: entries => {
      // The server expects `createdby` to be the user who created the service request, not the current user.
      const { iccidno1, createdby: requestCreator } = this.device();
      return post('/esim/saveEsimCAStatus', {
        iccidno: iccidno1,
        ...buildStatusChange(entries),
        createdby: requestCreator,
      });
    },
    successResponse: 'Esim CA Status Saved Successfully',
  });
}
