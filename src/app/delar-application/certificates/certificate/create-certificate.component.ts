import { Component, input } from '@angular/core';
import { createCertificateForm, CertificateFormComponent } from '../certificate-form.component';
import { certificateKinds } from '../certificate-kinds';

@Component({
  selector: 'app-create-certificate',
  imports: [CertificateFormComponent],
  template: '<app-certificate-form [certificateForm]="form" />',
})
export class CreateCertificateComponent {
  /**
   * IMEI of the device. The form edits its certificate, or creates one if there is none. If this is empty, the user
   * types in the IMEI.
   */
  readonly value = input('');
  private readonly imei = this.value;

  protected readonly form = createCertificateForm(certificateKinds.complete, this.imei);
}
