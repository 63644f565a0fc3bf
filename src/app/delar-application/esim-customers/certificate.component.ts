import { Component, computed, inject, input } from '@angular/core';
import { post } from '@app/services/server/request';
import { DealerSession } from '@app/services/session/dealer-session';
import { PlanComponent } from '../shared/cards/plan.component';
import { certificateSuccessText, getNoResponseHint } from '../shared/service-requests/request-lines';
import { RequestedDevice } from './requested-device';

/** A device's BSNL certificate, in the format that the server expects. */
export interface BsnlCertificate {
  dealerid: string;
  imei: string;
  vltdsno: string;
  validityperiod: string;
  createdby: string;
}

/** Creates a BSNL certificate for a device, with the validity period that the user picks. */
@Component({
  selector: 'app-certificate',
  imports: [PlanComponent],
  template: `
    <app-plan
      heading="BSNL Certificate"
      [about]="device().imei"
      [request]="buildRequest"
      [successResponse]="successResponse()"
      [noResponseHint]="noResponseHint"
    />
  `,
})
export class CertificateComponent {
  private readonly userId = inject(DealerSession).dealer.userId;

  readonly value = input.required<RequestedDevice>();
  protected readonly device = this.value;
  /**
   * Whether the page lets back-office users create an invoice afterwards. If so, this popup leaves the success message
   * to the page, and the query also contains the user's ID as `dealerid`.
   */
  readonly offersInvoice = input(false);

  protected readonly successResponse = computed(() => ({
    [certificateSuccessText]: this.offersInvoice() ? '' : certificateSuccessText,
  }));
  protected readonly noResponseHint = getNoResponseHint('certificate');
  protected readonly buildRequest = (validityperiod: string) => {
    const { carequestby, imei, vltdsno } = this.device();
    const certificate: BsnlCertificate = {
      dealerid: carequestby,
      imei,
      vltdsno,
      validityperiod,
      createdby: this.userId,
    };
    const invoicingDealer = this.offersInvoice() ? { dealerid: this.userId } : undefined;
    return post('/esim/saveBSNLCertificatedetails', certificate, invoicingDealer);
  };
}
