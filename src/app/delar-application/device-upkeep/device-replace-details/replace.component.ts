import { Component, inject, input } from '@angular/core';
import { readonly } from '@angular/forms/signals';
import { anySuccess } from '@app/blocks/server-actions';
import { recordForm } from '@app/blocks/record-form/record-form';
import { recordParts } from '@app/blocks/record-form/record-parts';
import { serverPaths } from '@app/services/server/server-paths';
import { post } from '@app/services/server/request';
import { DealerSession } from '@app/services/session/dealer-session';
import { FoundDevice, checkReplacementHint } from '../found-devices';

@Component({
  selector: 'app-replace',
  imports: [recordParts],
  template: `
    @let entries = replacementForm.entries;
    <app-record-form popup noun="replacement" [record]="replacementForm">
      <app-input label="Old IMEI" inputmode="numeric" [formField]="entries.oldimeino" />
      <app-input label="Old ICCID" inputmode="numeric" [formField]="entries.oldiccidno" />
      <app-input label="New IMEI" inputmode="numeric" [formField]="entries.newimeino" />
      <app-input label="New ICCID" inputmode="numeric" [formField]="entries.newiccidno" />
    </app-record-form>
  `,
})
export class ReplaceComponent {
  private readonly userId = inject(DealerSession).dealer.userId;

  /** The device to replace. If its IMEI or ICCID is missing, the user has to enter it. */
  readonly value = input<Partial<FoundDevice>>({});
  private readonly replacedDevice = this.value;

  protected readonly replacementForm = recordForm({
    defaults: () => {
      const { imeino, iccidno1 } = this.replacedDevice();
      return { oldiccidno: iccidno1 ?? '', oldimeino: imeino ?? '', newiccidno: '', newimeino: '' };
    },
    rules: ({ oldimeino, oldiccidno }) => {
      readonly(oldimeino, () => !!this.replacedDevice().imeino);
      readonly(oldiccidno, () => !!this.replacedDevice().iccidno1);
    },
    request: entries => post(serverPaths.deviceReplacement, { ...entries, replacedby: this.userId }),
    successResponse: anySuccess({ message: 'Device Replaced Successfully' }),
    noResponseHint: checkReplacementHint,
  });
}
