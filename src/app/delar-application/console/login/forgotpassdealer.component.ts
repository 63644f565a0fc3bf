import { Component } from '@angular/core';
import { formParts } from '@app/blocks/form/form-parts';
import { recordForm } from '@app/blocks/record-form/record-form';
import { RecordFormComponent } from '@app/blocks/record-form/record-form.component';
import { post } from '@app/services/server/request';

/** "Forgot password" popup, where dealers can ask the server to email them their login details. */
@Component({
  selector: 'app-forgotpassdealer',
  imports: [formParts, RecordFormComponent],
  template: `
    @let entries = accountForm.entries;
    <app-record-form
      popup
      class="branded"
      size="small"
      heading="Forgot password"
      submitLabel="Send"
      [record]="accountForm"
    >
      <app-input label="User id" autocapitalize="none" autocomplete="username" [formField]="entries.compName" />
      <app-input label="E-mail address" type="email" autocomplete="email" [formField]="entries.emailId" />
      <app-input label="Mobile number" type="tel" autocomplete="tel" [formField]="entries.mobileNo" />
    </app-record-form>
  `,
})
export class ForgotpassdealerComponent {
  protected readonly accountForm = recordForm({
    defaults: () => ({ compName: '', emailId: '', mobileNo: '' }),
    optionalFields: ['mobileNo'],
    request: ({ compName, emailId, mobileNo }) => {
      const userId = compName.trim();
      return post('/login/company/branch/dealer/forgetpassword', {
        username: userId,
        corpid: userId,
        emailId,
        mobileNo,
      });
    },
    successResponse: 'Your Login Details are Sended to your Email Id',
    showMessageAs: 'toast',
    isIdempotent: true,
  });
}
