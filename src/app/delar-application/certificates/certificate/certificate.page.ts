import { Component } from '@angular/core';
import { certificateKinds } from '../certificate-kinds';
import { createCertificateSearch, CertificateSearchComponent } from '../certificate-search.component';
import { CreateCertificateComponent } from './create-certificate.component';

@Component({
  selector: 'app-certificate',
  imports: [CertificateSearchComponent],
  template: '<app-certificate-search [search]="search" />',
})
export class CertificatePage {
  protected readonly search = createCertificateSearch(certificateKinds.complete, CreateCertificateComponent);
}
