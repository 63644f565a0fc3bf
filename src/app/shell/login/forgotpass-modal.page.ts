import { Component, inject, signal } from '@angular/core';
import { email, form, required } from '@angular/forms/signals';
import { IonButton } from '@ionic/angular/ion-button';
import { Answers } from '@app/blocks/answers';
import { formParts } from '@app/blocks/form/form-parts';
import { PopupComponent } from '@app/blocks/popup/popup.component';
import { Popup } from '@app/blocks/popup/popup';
import { post } from '@app/services/server/request';

/** The popup that has the server send a user's login details by e-mail. */
@Component({
  selector: 'app-forgotpass-modal',
  imports: [formParts, IonButton, PopupComponent],
  template: `
    <app-popup class="branded" size="small" heading="Forgot password">
      <form id="forgotten" [formRoot]="forgetPass">
        <app-input label="User id" autocomplete="username" [formField]="forgetPass.compName" />
        <app-input label="Company id" autocomplete="organization" [formField]="forgetPass.compId" />
        <app-input label="E-mail" type="email" autocomplete="email" [formField]="forgetPass.emailId" />
        <app-input label="Mobile number" type="tel" autocomplete="tel" [formField]="forgetPass.mobileNo" />
      </form>
      <ion-button foot type="submit" form="forgotten" [disabled]="forgetPass().submitting()">Send</ion-button>
    </app-popup>
  `,
})
export class ForgotpassModalPage {
  private readonly answers = inject(Answers);
  private readonly popup = inject(Popup);

  private readonly draft = signal({ compName: '', compId: '', emailId: '', mobileNo: '' });

  protected readonly forgetPass = form(
    this.draft,
    entry => {
      required(entry.compName);
      required(entry.compId);
      required(entry.emailId);
      email(entry.emailId);
    },
    { submission: { action: () => this.submitPass() } },
  );

  private async submitPass() {
    const { compName, compId, emailId, mobileNo } = this.draft();
    const isSent = await this.answers.tell(
      post('/login/company/branch/user/forgetpassword', {
        username: compName.trim(),
        corpid: compId.trim(),
        emailId,
        mobileNo,
      }),
      { accepted: 'Your Login Details are Sended to your Email Id', by: 'toast', loader: false },
    );
    if (isSent) await this.popup.close();
  }
}
