import { Component, inject, signal } from '@angular/core';
import { form, required } from '@angular/forms/signals';
import { IonButton } from '@ionic/angular/ion-button';
import { Answers } from '@app/blocks/answers';
import { formParts } from '@app/blocks/form/form-parts';
import { PopupComponent } from '@app/blocks/popup/popup.component';
import { Popup } from '@app/blocks/popup/popup';
import { post } from '@app/services/server/request';

/** Has the server mail the login details. */
@Component({
  selector: 'app-forgotpassdealer',
  imports: [formParts, IonButton, PopupComponent],
  template: `
    <app-popup class="branded" size="small" heading="Forgot password">
      <form id="forgotten" [formRoot]="account">
        <app-input label="User id" autocomplete="username" [formField]="account.compName" />
        <app-input label="E-mail address" type="email" autocomplete="email" [formField]="account.emailId" />
        <app-input label="Mobile number" type="tel" autocomplete="tel" [formField]="account.mobileNo" />
      </form>
      <ion-button foot type="submit" form="forgotten" [disabled]="account().submitting()">Send</ion-button>
    </app-popup>
  `,
})
export class ForgotpassdealerComponent {
  private readonly answers = inject(Answers);
  private readonly popup = inject(Popup);

  private readonly entry = signal({ compName: '', emailId: '', mobileNo: '' });

  protected readonly account = form(
    this.entry,
    entry => {
      required(entry.compName);
      required(entry.emailId);
    },
    { submission: { action: () => this.send() } },
  );

  private async send() {
    const { emailId, mobileNo } = this.entry();
    const compName = this.entry().compName.trim();
    const isSent = await this.answers.tell(
      post('/login/company/branch/dealer/forgetpassword', {
        username: compName,
        corpid: compName,
        emailId,
        mobileNo,
      }),
      { accepted: 'Your Login Details are Sended to your Email Id', by: 'toast' },
    );
    if (isSent) await this.popup.close();
  }
}
