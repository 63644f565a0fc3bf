import { Component, input } from '@angular/core';
import { recordForm } from '@app/blocks/record-form/record-form';
import { post } from '@app/services/server/request';
import { sentStatus, statusEntries, StatusFormComponent, takenStatus } from '../../shared/cards/status-form.component';
import { RequestedDevice } from '../requested-device';

/** Records that a device's card has been activated. */
@Component({
  selector: 'app-add-esim-ca-status-update',
  imports: [StatusFormComponent],
  template: `<app-status-form [record]="status" [devices]="value().imei" />`,
})
export class AddEsimCaStatusUpdateComponent {
  readonly value = input.required<RequestedDevice>();

  protected readonly status = recordForm({
    ...statusEntries(7),
    record: this.value,
    fromRecord: takenStatus,
    request: entries => {
      const { iccidno1: iccidno, createdby } = this.value();
      return post('/esim/saveEsimCAStatus', { iccidno, ...sentStatus(entries), createdby });
    },
    accepted: 'Esim CA Status Saved Successfully',
  });
}
