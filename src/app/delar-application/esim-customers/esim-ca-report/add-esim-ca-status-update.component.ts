import { Component, input } from '@angular/core';
import { SchemaPathTree } from '@angular/forms/signals';
import { upToDaysAgo } from '@app/blocks/form/days';
import { recordForm } from '@app/blocks/record-form/record-form';
import { post } from '@app/services/server/request';
import {
  CardStatus,
  sentStatus,
  statusEntries,
  StatusFormComponent,
  takenStatus,
} from '../../shared/cards/status-form.component';
import { RequestedDevice } from '../requested-device';

const lastWeek = statusEntries(7);

/** Records that a device's card has been activated. */
@Component({
  selector: 'app-add-esim-ca-status-update',
  imports: [StatusFormComponent],
  template: `<app-status-form [record]="status" [devices]="value().imei" />`,
})
export class AddEsimCaStatusUpdateComponent {
  readonly value = input.required<RequestedDevice>();

  protected readonly status = recordForm({
    ...lastWeek,
    opened: this.value,
    taken: takenStatus,
    rules: (path: SchemaPathTree<CardStatus>) => {
      lastWeek.rules(path);
      upToDaysAgo(path.cardenddate, 7);
    },
    request: entries => {
      const { iccidno1: iccidno, createdby } = this.value();
      return post('/esim/saveEsimCAStatus', { iccidno, ...sentStatus(entries), createdby });
    },
    accepted: 'Esim CA Status Saved Successfully',
  });
}
