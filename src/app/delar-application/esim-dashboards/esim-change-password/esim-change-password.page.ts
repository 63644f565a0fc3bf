import { Component, inject, signal } from '@angular/core';
import { form, required, validate } from '@angular/forms/signals';
import { IonButton } from '@ionic/angular/ion-button';
import { ServerActions } from '@app/blocks/server-actions';
import { formParts } from '@app/blocks/form/form-parts';
import { PageComponent } from '@app/blocks/page/page.component';
import { guardUnsavedChanges } from '@app/blocks/unsaved-page-changes';
import { get } from '@app/services/server/request';
import { DealerSession } from '@app/services/session/dealer-session';

const emptyEntries = { username: '', oldpassword: '', newpassword: '', confirmpassword: '' };

/** Changes the password of the account with the given user name. Users have to enter the old password, too. */
@Component({
  selector: 'app-esim-change-password',
  imports: [formParts, IonButton, PageComponent],
  template: `
    <app-page heading="eSIM password">
      <form class="panel" ignoreUnsaved [formRoot]="passwordForm">
        <app-input
          label="User name"
          autocapitalize="none"
          autocomplete="username"
          [formField]="passwordForm.username"
        />
        <app-input
          label="Old password"
          type="password"
          autocomplete="current-password"
          [formField]="passwordForm.oldpassword"
        />
        <app-input
          label="New password"
          type="password"
          autocomplete="new-password"
          [formField]="passwordForm.newpassword"
        />
        <app-input
          label="Confirm new password"
          type="password"
          autocomplete="new-password"
          [formField]="passwordForm.confirmpassword"
        />
        <ion-button type="submit">Change password</ion-button>
      </form>
    </app-page>
  `,
  styleUrl: '../../../../theme/short-form.css',
})
export class EsimChangePasswordPage {
  private readonly serverActions = inject(ServerActions);
  private readonly session = inject(DealerSession);

  private readonly entries = signal(emptyEntries);
  protected readonly passwordForm = form(
    this.entries,
    ({ username, oldpassword, newpassword, confirmpassword }) => {
      for (const field of [username, oldpassword, newpassword, confirmpassword]) required(field);
      validate(confirmpassword, ({ value, valueOf }) =>
        value() && value() !== valueOf(newpassword)
          ? { kind: 'confirmedValidator', message: 'The passwords do not match' }
          : undefined,
      );
    },
    { submission: { action: () => this.changePassword() } },
  );

  constructor() {
    // Only treat a new password as an unsaved change, since the browser may have autofilled the other fields.
    guardUnsavedChanges({
      hasUnsavedChanges: () => !!this.entries().newpassword,
      isSending: () => this.passwordForm().submitting(),
    });
  }

  private async changePassword() {
    const { username, oldpassword, newpassword } = this.entries();
    const request = get('/esim/changepassword', {
      UserName: username,
      OldPassword: oldpassword,
      NewPassword: newpassword,
    });
    const isChanged = await this.serverActions.submit(request, {
      successResponse: 'Password Change Successfully',
      noResponseHint: 'Your password may already have been changed. Please try the new one when you next log in.',
      skipRetryConfirmation: true,
    });
    if (!isChanged) return;
    this.session.updatePassword(username, newpassword);
    this.passwordForm().reset(emptyEntries);
  }
}
