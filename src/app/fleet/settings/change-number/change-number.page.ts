import { Component, inject, signal } from '@angular/core';
import { form } from '@angular/forms/signals';
import { IonButton } from '@ionic/angular/ion-button';
import { ServerActions } from '@app/blocks/server-actions';
import { formParts } from '@app/blocks/form/form-parts';
import { PageComponent } from '@app/blocks/page/page.component';
import { Questions } from '@app/blocks/questions';
import { Dialogs } from '@app/services/dialogs';
import { get } from '@app/services/server/request';
import { Server } from '@app/services/server/server';
import { FleetSession } from '@app/services/session/fleet-session';
import { Session } from '@app/services/session/session';

/** Changes the phone number that the user logs in with. The account ID stays the same. */
@Component({
  selector: 'app-change-number',
  imports: [formParts, IonButton, PageComponent],
  template: `
    <app-page heading="Change number">
      <form class="panel" [formRoot]="numbers">
        <app-input label="Old phone number" type="tel" autocomplete="tel-national" [formField]="numbers.oldNumber" />
        <app-input label="New phone number" type="tel" autocomplete="tel-national" [formField]="numbers.newNumber" />
        <ion-button type="submit">Change number</ion-button>
      </form>
    </app-page>
  `,
  styleUrl: '../../../../theme/short-form.css',
})
export class ChangeNumberPage {
  private readonly serverActions = inject(ServerActions);
  private readonly dialogs = inject(Dialogs);
  private readonly fleetSession = inject(FleetSession);
  private readonly questions = inject(Questions);
  private readonly server = inject(Server);
  private readonly session = inject(Session);

  private readonly formValue = signal({ oldNumber: '', newNumber: '' });

  protected readonly numbers = form(this.formValue, { submission: { action: () => this.changeNumber() } });

  private async changeNumber() {
    const accountId = this.session.user().userId;
    const { oldNumber, newNumber: typedNumber } = this.formValue();
    const newNumber = withoutPrefix(typedNumber);
    // When users sign up with their phone number, it becomes the account's ID.
    const firstNumber = accountId;
    const currentNumber = this.session.getText('changedNumber') ?? firstNumber;

    const errorMessage = findNumberError({ oldNumber, newNumber, currentNumber });
    if (errorMessage) {
      await this.dialogs.presentAlert('Phone_Number', errorMessage);
      return;
    }
    const message = 'Are you sure? you want to change your number?';
    const isConfirmed = await this.questions.ask({ header: 'Confirm!', message, okLabel: 'Okay' });
    if (isConfirmed) await this.saveNumber(accountId, newNumber);
  }

  private async saveNumber(accountId: string, newNumber: string) {
    const request = get('/login/changeNo', { corpId: accountId, contactNo: newNumber });
    const response = await this.serverActions.withLoader(this.server.loadText(request));
    if (response === 'Updated Successfully') {
      // The user has to log in again with the new number.
      await this.fleetSession.end();
      const message = 'Your Number is updated successfully and you can login with your new number.';
      await this.dialogs.presentAlert('Success', message, 'success');
    } else if (response === 'Already Exist') {
      const message = 'It seems you have already used this number as a new number.';
      await this.dialogs.presentAlert('Failure', message, 'error');
    } else {
      await this.dialogs.presentAlert('Error', 'Try again after sometime', 'error');
    }
  }
}

/** Removes a zero or "91", India's country code, in front of the ten digits that users log in with. */
const withoutPrefix = (phoneNumber: string) => phoneNumber.replace(/^(0|91)(?=\d{10}$)/, '');

interface PhoneNumbers {
  oldNumber: string;
  newNumber: string;
  /** The account's phone number before the change. */
  currentNumber: string;
}

function findNumberError({ oldNumber, newNumber, currentNumber }: PhoneNumbers) {
  if (!oldNumber) return 'Please enter old phone number';
  if (!/^\+?\d+$/.test(newNumber)) return 'Please enter new phone number';
  const isOldNumberCorrect = withoutPrefix(oldNumber) === withoutPrefix(currentNumber);
  if (!isOldNumberCorrect) return 'Please enter valid old phone number';
  if (newNumber === currentNumber) return 'Old phone number should not be same as new phone number';
  // The login form shows the country code separately, so users usually log in without it. A number that was saved with
  // it wouldn't match.
  const addsCountryCode = newNumber.startsWith('+') && !currentNumber.startsWith('+');
  if (addsCountryCode) return 'Please enter the new phone number without the country code';
  return undefined;
}
