import { Component, inject, input } from '@angular/core';
import { anySuccess } from '@app/blocks/server-actions';
import { recordForm } from '@app/blocks/record-form/record-form';
import { recordParts } from '@app/blocks/record-form/record-parts';
import { serverResource } from '@app/services/server-resource';
import { serverPaths } from '@app/services/server/server-paths';
import { post } from '@app/services/server/request';
import { DealerSession } from '@app/services/session/dealer-session';
import { DealerLists } from '../../shared/dealers/dealer-lists';

/** Adds a device to a dealer's stock, so that it can replace another one. */
@Component({
  selector: 'app-add-device',
  imports: [recordParts],
  template: `
    @let entries = deviceForm.entries;
    <app-record-form popup noun="device" [record]="deviceForm">
      <app-choice-field label="Dealer" [choices]="dealers" [formField]="entries.dealername" />
      <app-input label="IMEI" inputmode="numeric" [formField]="entries.imeino" />
      <app-input label="ICCID" inputmode="numeric" [formField]="entries.iccidno" />
    </app-record-form>
  `,
})
export class AddDeviceComponent {
  private readonly userId = inject(DealerSession).dealer.userId;
  private readonly lists = inject(DealerLists);

  readonly value = input('');
  private readonly initialImei = this.value;

  protected readonly dealers = serverResource(() => this.lists.loadEsimDealers(), []);
  protected readonly deviceForm = recordForm({
    defaults: () => ({ dealername: '', imeino: this.initialImei(), iccidno: '' }),
    request: entries => post(serverPaths.deviceAddition, { ...entries, createdby: this.userId }),
    successResponse: anySuccess({ message: 'Device Added Successfully' }),
    noResponseHint: 'Please search for the IMEI to see whether it was added.',
  });
}
