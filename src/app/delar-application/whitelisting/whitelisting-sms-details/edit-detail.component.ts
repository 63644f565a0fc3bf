import { Component, inject, input } from '@angular/core';
import { pattern, readonly } from '@angular/forms/signals';
import { Popup } from '@app/blocks/popup/popup';
import { recordForm } from '@app/blocks/record-form/record-form';
import { recordParts } from '@app/blocks/record-form/record-parts';
import { textOrEmpty } from '@app/services/missing-values';
import { DealerSession } from '@app/services/session/dealer-session';
import { SmsWhitelist } from '../../shared/cards/whitelisting';
import { FoundSim } from '../sim-search';
import { anyNonErrorText, buildSmsOrder } from './sms-order';

const phoneNumberPattern = /^\+?\d+$/;
const emptyNumbers = { whitelistnumber1: '', whitelistnumber2: '', whitelistnumber3: '', whitelistnumber4: '' };
const numberKeys = Object.keys(emptyNumbers) as (keyof typeof emptyNumbers)[];
const getNumbers = (sim: Partial<SmsWhitelist>) =>
  Object.fromEntries(numberKeys.map(key => [key, textOrEmpty(sim[key])])) as typeof emptyNumbers;

/**
 * Changes the phone numbers that may text a SIM. If the form was opened by its own URL instead of from the list, the
 * user also has to enter the SIM number.
 */
@Component({
  selector: 'app-edit-sms-detail',
  imports: [recordParts],
  template: `
    @let entries = numbersForm.entries;
    <app-record-form popup heading="Whitelisted numbers" [record]="numbersForm">
      <app-input label="SIM or ICCID number" [formField]="entries.simno" />
      <app-input label="Whitelist number 1" type="tel" [formField]="entries.whitelistnumber1" />
      <app-input label="Whitelist number 2" type="tel" [formField]="entries.whitelistnumber2" />
      <app-input label="Whitelist number 3" type="tel" [formField]="entries.whitelistnumber3" />
      <app-input label="Whitelist number 4" type="tel" [formField]="entries.whitelistnumber4" />
    </app-record-form>
  `,
})
export class EditDetailComponent {
  private readonly userId = inject(DealerSession).dealer.userId;
  private readonly popup = inject(Popup);

  readonly rowData = input<FoundSim<SmsWhitelist>>();

  protected readonly numbersForm = recordForm({
    // Each save places a change order, and the number of orders per month is limited. Don't use `editedRecord` here,
    // because it would skip the confirmation prompt before a retry.
    prefillFrom: this.rowData,
    defaults: () => ({ simno: '', ...emptyNumbers }),
    fromRecord: getNumbers,
    optionalFields: numberKeys,
    rules: paths => {
      readonly(paths.simno, () => !!this.rowData());
      // Only validate numbers that the user has changed, because a stored value may be a sender's name.
      for (const key of numberKeys) {
        pattern(paths[key], ({ value }) => (this.isChanged(key, value()) ? phoneNumberPattern : undefined), {
          message: 'Please enter only digits',
        });
      }
    },
    // The number of orders per month is limited, so don't send one if nothing has changed.
    validate: (entries, isValid) => {
      const hasChange = numberKeys.some(key => this.isChanged(key, entries[key]));
      return isValid && !hasChange ? 'No number was changed' : undefined;
    },
    request: ({ simno, whitelistnumber1, whitelistnumber2, whitelistnumber3, whitelistnumber4 }) =>
      buildSmsOrder(simno, [whitelistnumber1, whitelistnumber2, whitelistnumber3, whitelistnumber4], this.userId),
    successResponse: anyNonErrorText(),
    // Close the popup, because a retry could count as another order. The list then shows whether this one went through.
    afterRefusal: () => this.popup.close(),
  });

  private isChanged(key: keyof typeof emptyNumbers, number?: string) {
    return number !== textOrEmpty(this.rowData()?.[key]);
  }
}
