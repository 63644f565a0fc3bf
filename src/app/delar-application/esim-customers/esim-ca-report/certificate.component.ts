import { Component, inject, input } from '@angular/core';
import { Popup } from '@app/blocks/popup/popup';
import { post } from '@app/services/server/request';
import { DealerSession } from '@app/services/session/dealer-session';
import { PlanComponent } from '../../shared/plan.component';
import { RequestedDevice } from './requested-device';

export const certified = 'Certificate Created Successfully';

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
  template: `<app-plan heading="BSNL Certificate" [request]="request" [accepted]="certified" [said]="certified" />`,
})
export class CertificateComponent {
  private readonly createdby = inject(DealerSession).dealer.userId;
  readonly popup = inject<Popup<typeof certified>>(Popup);

  readonly value = input.required<RequestedDevice>();

  protected readonly certified = certified;
  protected readonly request = (validityperiod: string) => {
    const { carequestby: dealerid, imei, vltdsno } = this.value();
    const certificate: Certificate = { dealerid, imei, vltdsno, validityperiod, createdby: this.createdby };
    return post('/esim/saveBSNLCertificatedetails', certificate);
  };
}
