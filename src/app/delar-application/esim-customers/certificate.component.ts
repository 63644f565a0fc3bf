import { Component, computed, inject, input } from '@angular/core';
import { post } from '@app/services/server/request';
import { DealerSession } from '@app/services/session/dealer-session';
import { PlanComponent } from '../shared/cards/plan.component';
import { certificateSaved, getHowToCheckRequest } from '../shared/service-requests/request-lines';
import { RequestedDevice } from './requested-device';

/** What is sent for a device's BSNL certificate. */
export interface Certificate {
  dealerid: string;
  imei: string;
  vltdsno: string;
  validityperiod: string;
  createdby: string;
}

/** Records the BSNL certificate of one device. */
@Component({
  selector: 'app-certificate',
  imports: [PlanComponent],
  template: `
    <app-plan
      heading="BSNL Certificate"
      [about]="value().imei"
      [request]="request"
      [accepted]="accepted()"
      [howToCheck]="howToCheck"
    />
  `,
})
export class CertificateComponent {
  private readonly user = inject(DealerSession).dealer.userId;

  readonly value = input.required<RequestedDevice>();
  /** Then the page tells of the success, and the server hears who asks. */
  readonly leadsToInvoice = input(false);

  protected readonly accepted = computed(() => ({ [certificateSaved]: this.leadsToInvoice() ? '' : certificateSaved }));
  protected readonly howToCheck = getHowToCheckRequest('certificate');
  protected readonly request = (validityperiod: string) => {
    const { carequestby: dealerid, imei, vltdsno } = this.value();
    const certificate: Certificate = { dealerid, imei, vltdsno, validityperiod, createdby: this.user };
    return post(
      '/esim/saveBSNLCertificatedetails',
      certificate,
      this.leadsToInvoice() ? { dealerid: this.user } : undefined,
    );
  };
}
