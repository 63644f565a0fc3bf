import { Component, inject, signal } from '@angular/core';
import { form } from '@angular/forms/signals';
import { IonButton } from '@ionic/angular/ion-button';
import { IonInput } from '@ionic/angular/ion-input';
import { environment } from '@env/environment';
import { Answers } from '@app/blocks/answers';
import { formParts } from '@app/blocks/form/form-parts';
import { PageComponent } from '@app/blocks/page/page.component';
import { Questions } from '@app/blocks/questions';
import { AjaxService } from '@app/services/server/ajax.service';
import { CommonService } from '@app/services/common.service';
import { FleetSession } from '@app/services/session/fleet-session';
import { Session } from '@app/services/session/session';

/** Registers another phone number for the account, which keeps its id. */
@Component({
  selector: 'app-change-number',
  imports: [formParts, IonButton, IonInput, PageComponent],
  template: `
    <app-page heading="Change number">
      <form [formRoot]="numbers">
        <ion-input label="Old phone number" type="tel" [formField]="numbers.old" />
        <ion-input label="New phone number" type="tel" [formField]="numbers.new" />
        <ion-button type="submit">Change number</ion-button>
      </form>
    </app-page>
  `,
  styleUrl: '../../../../theme/short-form.css',
})
export class ChangeNumberPage {
  private readonly ajax = inject(AjaxService);
  private readonly answers = inject(Answers);
  private readonly common = inject(CommonService);
  private readonly fleetSession = inject(FleetSession);
  private readonly questions = inject(Questions);
  private readonly session = inject(Session);

  private readonly draft = signal({ old: '', new: '' });

  protected readonly numbers = form(this.draft, { submission: { action: () => this.changeNumber() } });

  private async changeNumber() {
    const account = this.session.text('userName') ?? '';
    const { old: oldNumber, new: newNumber } = this.draft();
    const fault = findFault(oldNumber, newNumber, this.session.text('changedNumber') ?? account);
    await (fault ? this.common.presentAlert('Phone_Number', fault) : this.presentAlertConfirm(account, newNumber));
  }

  private async presentAlertConfirm(account: string, newNumber: string) {
    const message = 'Are you sure? you want to change your number?';
    if (!(await this.questions.ask({ header: 'Confirm!', message, ok: 'Okay' }))) return;
    const query = `corpId=${encodeURIComponent(account)}&contactNo=${encodeURIComponent(newNumber)}`;
    const url = `${environment.serverUrl.web}/login/changeNo?${query}`;
    const answer = await this.answers.behindLoader(this.ajax.ajaxGetWithString(url));
    if (answer === 'Updated Successfully') await this.fleetSession.end();
    const [header, text] = outcomes[answer ?? ''] ?? ['Error', 'Try again after sometime'];
    await this.common.presentAlert(header, text);
  }
}

const outcomes: Record<string, [string, string]> = {
  'Updated Successfully': ['Success', 'Your Number is updated successfully and you can login with your new number.'],
  'Already Exist': ['Failure', 'It seems you have already used this number as a new number.'],
};

function findFault(oldNumber: string, newNumber: string, registered: string) {
  if (!oldNumber) return 'Please enter old phone number';
  if (!newNumber) return 'Please enter new phone number';
  if (oldNumber !== registered) return 'Please enter valid old phone number';
  if (newNumber === oldNumber) return 'Old phone number should not be same as new phone number';
  return undefined;
}
