import { Component, inject, signal } from '@angular/core';
import { form, required } from '@angular/forms/signals';
import { IonButton } from '@ionic/angular/ion-button';
import { Answers } from '@app/blocks/answers';
import { formParts } from '@app/blocks/form/form-parts';
import { Popup } from '@app/blocks/popup/popup';
import { PopupComponent } from '@app/blocks/popup/popup.component';
import { get } from '@app/services/server/request';

const accepted = 'Password Correct..';

/** Asks for the password that firmware uploads take, until it is right. */
@Component({
  selector: 'app-password-popup',
  imports: [formParts, IonButton, PopupComponent],
  template: `
    <app-popup size="small" heading="Firmware upload">
      <form id="password" [formRoot]="check">
        <app-input label="Password" type="password" autocomplete="off" [formField]="check.password" />
      </form>
      <ion-button foot type="submit" form="password" [disabled]="!check().valid() || check().submitting()">
        Submit
      </ion-button>
    </app-popup>
  `,
})
export class PasswordPopupComponent {
  private readonly answers = inject(Answers);
  readonly popup = inject<Popup<typeof accepted>>(Popup);

  protected readonly check = form(signal({ password: '' }), ({ password }) => required(password), {
    submission: { action: () => this.submit() },
  });

  private async submit() {
    const request = get('/global/getFirmwareUploadpassword', { password: this.check.password().value() });
    const { accepted: isRight, text } = await this.answers.send(request, { accepted: { [accepted]: '' } });
    if (isRight) await this.popup.close(accepted);
    else if (text !== undefined) this.check().reset({ password: '' });
  }
}
