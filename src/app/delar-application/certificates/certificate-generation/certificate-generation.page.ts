import { Component } from '@angular/core';
import { certificateKinds } from '../certificate-kinds';
import { createCertificateSearch, CertificateSearchComponent } from '../certificate-search.component';
import { AddCertificateComponent } from './add-certificate.component';

@Component({
  selector: 'app-certificate-generation',
  imports: [CertificateSearchComponent],
  template: '<app-certificate-search [search]="search" />',
})
export class CertificateGenerationPage {
  protected readonly search = createCertificateSearch(certificateKinds.distributor, AddCertificateComponent);
}
