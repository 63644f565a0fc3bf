import { Component, inject, input } from '@angular/core';
import { noMessage } from '@app/blocks/server-actions';
import { post } from '@app/services/server/request';
import { DealerSession } from '@app/services/session/dealer-session';
import { formatDeviceCount } from '../shared/cards/device-count';
import { PlanComponent } from '../shared/cards/plan.component';
import { certificateSuccessText, getNoResponseHint } from '../shared/service-requests/request-lines';
import { BsnlCertificate } from './certificate.component';

/** Creates BSNL certificates for several devices at once, with the validity period that the user picks. */
@Component({
  selector: 'app-bsnl-bulk',
  imports: [PlanComponent],
  template: `<app-plan
    heading="BSNL Certificate"
    [about]="formatDeviceCount(certificatesWithoutValidity())"
    [request]="buildRequest"
    [successResponse]="successResponse"
    [noResponseHint]="noResponseHint"
  />`,
})
export class BsnlBulkComponent {
  private readonly userId = inject(DealerSession).dealer.userId;

  readonly value = input.required<readonly Omit<BsnlCertificate, 'validityperiod'>[]>();
  protected readonly certificatesWithoutValidity = this.value;
  /**
   * Whether the page lets back-office users create an invoice afterwards. If so, the query also contains the user's ID
   * as `dealerid`.
   */
  readonly offersInvoice = input(false);

  protected readonly formatDeviceCount = formatDeviceCount;
  /** No message here, because the page that opened this popup shows one. */
  protected readonly successResponse = { [certificateSuccessText]: noMessage };
  protected readonly noResponseHint = getNoResponseHint('certificate');
  protected readonly buildRequest = (validityperiod: string) => {
    const certificates = this.certificatesWithoutValidity().map((device): BsnlCertificate => ({
      ...device,
      validityperiod,
    }));
    const invoicingDealer = this.offersInvoice() ? { dealerid: this.userId } : undefined;
    return post('/esim/saveBulkBSNLCertificatedetails', certificates, invoicingDealer);
  };
}
