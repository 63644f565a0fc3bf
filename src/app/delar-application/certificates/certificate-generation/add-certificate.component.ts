import { Component, input } from '@angular/core';
import { createCertificateForm, CertificateFormComponent } from '../certificate-form.component';
import { certificateKinds } from '../certificate-kinds';

@Component({
  selector: 'app-add-certificate',
  imports: [CertificateFormComponent],
  template: '<app-certificate-form [certificateForm]="form" />',
})
export class AddCertificateComponent {
  /**
   * The device's IMEI. The form edits its certificate, or adds one if there is none. If empty, the user enters the
   * IMEI.
   */
  readonly value = input('');
  private readonly imei = this.value;

  protected readonly form = createCertificateForm(certificateKinds.distributor, this.imei);
}
