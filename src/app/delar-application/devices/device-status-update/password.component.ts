/*
 * Shows a card's activation date, which is read-only, and lets the user change its end date. On
 * saving, the server first checks the password. The new date is then posted with the IMEI, the
 * renewal number and the user's ID. Activations and renewals share one endpoint, so the renewal
 * number tells them apart.
 */
import { Component, inject, input } from '@angular/core';
import { readonly } from '@angular/forms/signals';
import { anySuccess } from '@app/blocks/server-actions';
import { notBefore } from '@app/blocks/form/days';
import { recordForm } from '@app/blocks/record-form/record-form';
import { recordParts } from '@app/blocks/record-form/record-parts';
import { serverPaths } from '@app/services/server/server-paths';
import { post } from '@app/services/server/request';
import { DealerSession } from '@app/services/session/dealer-session';
import { activationStage, CardStage, StagedDevice } from '../../shared/cards/card-stages';
import { createCardPasswordCheck } from './card-password';

/** Corrects a card's end date. Requires a password. */
@Component({
  selector: 'app-password',
  imports: [recordParts],
  template: `
    @let entries = endDateForm.entries;
    <app-record-form popup size="small" heading="Card end date" [subject]="device().imei" [record]="endDateForm">
      <app-input label="Card activation date" type="date" [formField]="entries.cardactivationdate" />
      <app-input label="Card end date" type="date" [formField]="entries.cardenddate" />
      <app-input label="Password" type="password" autocomplete="off" [formField]="entries.password" />
    </app-record-form>
  `,
})
export class PasswordComponent {
  /**
   * Must be created in a field initializer, because `createCardPasswordCheck` calls `inject`,
   * which throws outside an injection context. The function it returns can run at any later time.
   */
  private readonly checkPassword = createCardPasswordCheck();
  private readonly userId = inject(DealerSession).dealer.userId;

  /**
   * The page passes `value` and `selected` under these names when it opens the popup, so renaming
   * them means changing the page too. `device` and `stage` are the same signals.
   */
  readonly value = input.required<StagedDevice>();
  protected readonly device = this.value;
  readonly selected = input.required<CardStage>();
  private readonly stage = this.selected;

  protected readonly endDateForm = recordForm({
    editedRecord: this.device,
    defaults: () => ({ cardactivationdate: '', cardenddate: '', password: '' }),
    rules: ({ cardactivationdate, cardenddate }) => {
      readonly(cardactivationdate);
      notBefore(cardactivationdate, cardenddate);
    },
    beforeSaving: ({ password }) => this.checkPassword(password),
    request: ({ cardenddate }) => {
      const { imei } = this.device();
      const stage = this.stage();
      const isActivation = stage === activationStage;
      // An activation sends an empty string. Stage 3 sends "3", as text rather than a number.
      const renewalno = isActivation ? '' : String(stage);
      return post(serverPaths.cardEndDate, { imei, renewalno, cardenddate, createdby: this.userId });
    },
    successResponse: anySuccess({ message: 'Card End Date Saved Successfully' }),
  });
}
