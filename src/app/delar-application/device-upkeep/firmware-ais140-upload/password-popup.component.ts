import { Component } from '@angular/core';
import { recordForm } from '@app/blocks/record-form/record-form';
import { recordParts } from '@app/blocks/record-form/record-parts';
import { noMessage } from '@app/blocks/server-actions';
import { get } from '@app/services/server/request';

/** Password prompt for firmware uploads. Stays open until the password is correct or the user cancels. */
@Component({
  selector: 'app-password-popup',
  imports: [recordParts],
  template: `
    <app-record-form popup size="small" heading="Firmware upload" submitLabel="Submit" [record]="passwordForm">
      <app-input label="Password" type="password" autocomplete="off" [formField]="passwordForm.entries.password" />
    </app-record-form>
  `,
})
export class PasswordPopupComponent {
  protected readonly passwordForm = recordForm({
    defaults: () => ({ password: '' }),
    request: ({ password }) => get('/global/getFirmwareUploadpassword', { password }),
    successResponse: { 'Password Correct..': noMessage },
    afterRefusal: () => {
      this.passwordForm.clear();
    },
    isIdempotent: true,
  });
}
