import { Component } from '@angular/core';
import { certificateKinds } from '../certificate-kinds';
import { createCertificateSearch, CertificateSearchComponent } from '../certificate-search.component';
import { CreateCertificateComponent } from './create-certificate.component';

@Component({
  selector: 'app-custom-certificate',
  imports: [CertificateSearchComponent],
  template: '<app-certificate-search [search]="search" />',
})
export class CustomCertificatePage {
  protected readonly search = createCertificateSearch(certificateKinds.transportOffice, CreateCertificateComponent);
}
