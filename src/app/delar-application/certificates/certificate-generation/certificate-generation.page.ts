import { Component } from '@angular/core';
import { certificateKinds } from '../certificate-kinds';
import { certificateSearch, CertificateSearchComponent } from '../certificate-search.component';
import { AddCertificateComponent } from './add-certificate.component';

@Component({
  selector: 'app-certificate-generation',
  imports: [CertificateSearchComponent],
  template: '<app-certificate-search [search]="certificates" />',
})
export class CertificateGenerationPage {
  protected readonly certificates = certificateSearch(certificateKinds.distributor, AddCertificateComponent);
}
