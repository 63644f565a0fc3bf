import { Component, inject, signal } from '@angular/core';
import { form, required, validate } from '@angular/forms/signals';
import { IonButton } from '@ionic/angular/ion-button';
import { Answers } from '@app/blocks/answers';
import { formParts } from '@app/blocks/form/form-parts';
import { PageComponent } from '@app/blocks/page/page.component';
import { holdEntries } from '@app/blocks/page-entries';
import { get } from '@app/services/server/request';
import { DealerSession } from '@app/services/session/dealer-session';

const nothing = { username: '', oldpassword: '', newpassword: '', confirmpassword: '' };

/** Changes the password of an account whose old one is known. */
@Component({
  selector: 'app-esim-change-password',
  imports: [formParts, IonButton, PageComponent],
  template: `
    <app-page heading="eSIM password">
      <form class="panel" onlyAsks [formRoot]="change">
        <app-input label="User name" autocapitalize="none" autocomplete="username" [formField]="change.username" />
        <app-input
          label="Old password"
          type="password"
          autocomplete="current-password"
          [formField]="change.oldpassword"
        />
        <app-input label="New password" type="password" autocomplete="new-password" [formField]="change.newpassword" />
        <app-input
          label="New password again"
          type="password"
          autocomplete="new-password"
          [formField]="change.confirmpassword"
        />
        <ion-button type="submit">Change password</ion-button>
      </form>
    </app-page>
  `,
  styleUrl: '../../../../theme/short-form.css',
})
export class EsimChangePasswordPage {
  private readonly answers = inject(Answers);
  private readonly session = inject(DealerSession);

  private readonly draft = signal(nothing);
  protected readonly change = form(
    this.draft,
    ({ username, oldpassword, newpassword, confirmpassword }) => {
      for (const entry of [username, oldpassword, newpassword, confirmpassword]) required(entry);
      validate(confirmpassword, ({ value, valueOf }) =>
        value() && value() !== valueOf(newpassword)
          ? { kind: 'confirmedValidator', message: 'This is not the new password' }
          : undefined,
      );
    },
    { submission: { action: () => this.send() } },
  );

  constructor() {
    // The browser may have filled in the user's name and the old one.
    holdEntries({ holdsEntries: () => !!this.draft().newpassword, isSending: () => this.change().submitting() });
  }

  private async send() {
    const { username, oldpassword, newpassword } = this.draft();
    const request = get('/esim/changepassword', {
      UserName: username,
      OldPassword: oldpassword,
      NewPassword: newpassword,
    });
    const isChanged = await this.answers.tell(request, {
      accepted: 'Password Change Successfully',
      unsure: 'The new password may hold already.',
      repeatable: true,
    });
    if (!isChanged) return;
    this.session.passwordChanged(username, newpassword);
    this.change().reset(nothing);
  }
}
