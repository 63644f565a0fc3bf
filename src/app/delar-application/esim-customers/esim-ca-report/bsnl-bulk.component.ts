import { Component, inject, input } from '@angular/core';
import { Popup } from '@app/blocks/popup/popup';
import { post } from '@app/services/server/request';
import { Certificate } from './certificate.component';
import { certified, CertificatePlanComponent } from './plan.component';

/** Records the BSNL certificates of many devices. */
@Component({
  selector: 'app-bsnl-bulk',
  imports: [CertificatePlanComponent],
  template: `<app-certificate-plan [request]="request" />`,
})
export class BsnlBulkComponent {
  readonly popup = inject<Popup<typeof certified>>(Popup);

  readonly value = input.required<readonly Omit<Certificate, 'validityperiod'>[]>();

  protected readonly request = (validityperiod: string) =>
    post(
      '/esim/saveBulkBSNLCertificatedetails',
      this.value().map((device): Certificate => ({ ...device, validityperiod })),
    );
}
