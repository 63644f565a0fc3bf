import { Component, computed, inject, input } from '@angular/core';
import { post } from '@app/services/server/request';
import { DealerSession } from '@app/services/session/dealer-session';
import { PlanComponent } from '../shared/cards/plan.component';
import { certificateSuccessText, getNoResponseHint } from '../shared/service-requests/request-lines';
import { RequestedDevice } from './requested-device';

/** The BSNL certificate of a device, as the server expects it. */
export interface BsnlCertificate {
  dealerid: string;
  imei: string;
  vltdsno: string;
  validityperiod: string;
  createdby: string;
}

/** Saves the BSNL certificate of a device with the validity that the user selects. */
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
   * Whether the page offers to create an invoice afterwards. If so, the page confirms the success instead of this
   * popup, and the query also contains the user's id as `dealerid`.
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
