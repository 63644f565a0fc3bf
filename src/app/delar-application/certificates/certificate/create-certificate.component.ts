import { Component, input } from '@angular/core';
import { certificateForm, CertificateFormComponent } from '../certificate-form.component';
import { certificateKinds } from '../certificate-kinds';

@Component({
  selector: 'app-create-certificate',
  imports: [CertificateFormComponent],
  template: '<app-certificate-form [of]="certificate" />',
})
export class CreateCertificateComponent {
  /** The device whose certificate is edited, or added where it has none. */
  readonly value = input('');

  protected readonly certificate = certificateForm(certificateKinds.complete, this.value);
}
