import { Component, inject, input } from '@angular/core';
import { readonly } from '@angular/forms/signals';
import { anyMessage } from '@app/blocks/answers';
import { recordForm } from '@app/blocks/record-form/record-form';
import { recordParts } from '@app/blocks/record-form/record-parts';
import { DealerSession } from '@app/services/session/dealer-session';
import { SmsWhitelist } from '../../shared/cards/whitelisting';
import { filled, Found } from '../find-sim';
import { smsOrder } from './sms-order';

/** Who may text a SIM: that of a row, or at its own address the one that is typed. */
@Component({
  selector: 'app-edit-sms-detail',
  imports: [recordParts],
  template: `
    @let entries = numbers.entries;
    <app-record-form popup heading="Whitelisted numbers" [record]="numbers">
      <app-input label="SIM or ICCID number" [formField]="entries.simno" />
      <app-input label="Whitelist number 1" type="tel" [formField]="entries.whitelistnumber1" />
      <app-input label="Whitelist number 2" type="tel" [formField]="entries.whitelistnumber2" />
      <app-input label="Whitelist number 3" type="tel" [formField]="entries.whitelistnumber3" />
      <app-input label="Whitelist number 4" type="tel" [formField]="entries.whitelistnumber4" />
    </app-record-form>
  `,
})
export class EditDetailComponent {
  private readonly createdby = inject(DealerSession).dealer.userId;

  readonly rowData = input<Found<SmsWhitelist>>();

  protected readonly numbers = recordForm({
    opened: this.rowData,
    fresh: () => ({
      simno: '',
      whitelistnumber1: '',
      whitelistnumber2: '',
      whitelistnumber3: '',
      whitelistnumber4: '',
    }),
    taken: row => ({
      whitelistnumber1: filled(row.whitelistnumber1),
      whitelistnumber2: filled(row.whitelistnumber2),
      whitelistnumber3: filled(row.whitelistnumber3),
      whitelistnumber4: filled(row.whitelistnumber4),
    }),
    optional: ['whitelistnumber1', 'whitelistnumber2', 'whitelistnumber3', 'whitelistnumber4'],
    rules: ({ simno }) => readonly(simno, () => !!this.rowData()),
    request: ({ simno, whitelistnumber1, whitelistnumber2, whitelistnumber3, whitelistnumber4 }) =>
      smsOrder(simno, [whitelistnumber1, whitelistnumber2, whitelistnumber3, whitelistnumber4], this.createdby),
    accepted: anyMessage(),
  });
}
