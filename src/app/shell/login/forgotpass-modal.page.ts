import { Component } from '@angular/core';
import { email } from '@angular/forms/signals';
import { formParts } from '@app/blocks/form/form-parts';
import { recordForm } from '@app/blocks/record-form/record-form';
import { RecordFormComponent } from '@app/blocks/record-form/record-form.component';
import { post } from '@app/services/server/request';

/** "Forgot password" popup, where users can have their login details e-mailed to them. */
@Component({
  selector: 'app-forgotpass-modal',
  imports: [formParts, RecordFormComponent],
  template: `
    @let entries = forgetPass.entries;
    <app-record-form
      popup
      class="branded"
      size="small"
      heading="Forgot password"
      submitLabel="Send"
      [record]="forgetPass"
    >
      <app-input label="User id" autocapitalize="none" autocomplete="username" [formField]="entries.compName" />
      <app-input label="Company id" autocapitalize="none" autocomplete="organization" [formField]="entries.compId" />
      <app-input label="E-mail" type="email" autocomplete="email" [formField]="entries.emailId" />
      <app-input label="Mobile number" type="tel" autocomplete="tel" [formField]="entries.mobileNo" />
    </app-record-form>
  `,
})
export class ForgotpassModalPage {
  protected readonly forgetPass = recordForm({
    defaults: () => ({ compName: '', compId: '', emailId: '', mobileNo: '' }),
    optionalFields: ['mobileNo'],
    rules: ({ emailId }) => email(emailId),
    request: ({ compName: userId, compId: companyId, emailId, mobileNo }) =>
      post('/login/company/branch/user/forgetpassword', {
        username: userId.trim(),
        corpid: companyId.trim(),
        emailId,
        mobileNo,
      }),
    successResponse: 'Your Login Details are Sended to your Email Id',
    showMessageAs: 'toast',
    loader: false,
    isIdempotent: true,
  });
}
