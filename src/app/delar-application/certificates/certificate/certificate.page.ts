import { Component } from '@angular/core';
import { certificateKinds } from '../certificate-kinds';
import { certificateSearch, CertificateSearchComponent } from '../certificate-search.component';
import { CreateCertificateComponent } from './create-certificate.component';

@Component({
  selector: 'app-certificate',
  imports: [CertificateSearchComponent],
  template: '<app-certificate-search [search]="certificates" />',
})
export class CertificatePage {
  protected readonly certificates = certificateSearch(certificateKinds.complete, CreateCertificateComponent);
}
