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

/** Changes the phone number for the login. The id of the account stays the same. */
@Component({
  selector: 'app-change-number',
  imports: [formParts, IonButton, PageComponent],
  template: `
    <app-page heading="Change number">
      <form class="panel" [formRoot]="numbers">
        <app-input label="Old phone number" type="tel" [formField]="numbers.old" />
        <app-input label="New phone number" type="tel" [formField]="numbers.new" />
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

  private readonly draft = signal({ old: '', new: '' });

  protected readonly numbers = form(this.draft, { submission: { action: () => this.check() } });

  private async check() {
    const account = this.session.user().userId;
    const { old: oldNumber, new: newNumber } = this.draft();
    const errorMessage = findNumberError(oldNumber, newNumber, this.session.getText('changedNumber') ?? account);
    await (errorMessage ? this.dialogs.presentAlert('Phone_Number', errorMessage) : this.change(account, newNumber));
  }

  private async change(account: string, newNumber: string) {
    const message = 'Are you sure? you want to change your number?';
    if (!(await this.questions.ask({ header: 'Confirm!', message, ok: 'Okay' }))) return;
    const request = get('/login/changeNo', { corpId: account, contactNo: newNumber });
    const response = await this.serverActions.withLoader(this.server.loadText(request));
    const isChanged = response === 'Updated Successfully';
    if (isChanged) await this.fleetSession.end();
    const [header, text] = outcomes[response ?? ''] ?? ['Error', 'Try again after sometime'];
    await this.dialogs.presentAlert(header, text, isChanged ? 'success' : 'refusal');
  }
}

const outcomes: Record<string, [string, string]> = {
  'Updated Successfully': ['Success', 'Your Number is updated successfully and you can login with your new number.'],
  'Already Exist': ['Failure', 'It seems you have already used this number as a new number.'],
};

function findNumberError(oldNumber: string, newNumber: string, registered: string) {
  if (!oldNumber) return 'Please enter old phone number';
  if (!/^\+?\d+$/.test(newNumber)) return 'Please enter new phone number';
  if (oldNumber !== registered) return 'Please enter valid old phone number';
  if (newNumber === oldNumber) return 'Old phone number should not be same as new phone number';
  return undefined;
}
