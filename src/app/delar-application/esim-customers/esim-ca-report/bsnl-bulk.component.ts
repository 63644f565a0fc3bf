import { Component, inject, input } from '@angular/core';
import { Popup } from '@app/blocks/popup/popup';
import { post } from '@app/services/server/request';
import { PlanComponent } from '../../shared/plan.component';
import { Certificate, certified } from './certificate.component';

/** Records the BSNL certificates of many devices. */
@Component({
  selector: 'app-bsnl-bulk',
  imports: [PlanComponent],
  template: `<app-plan heading="BSNL Certificate" [request]="request" [accepted]="certified" />`,
})
export class BsnlBulkComponent {
  readonly popup = inject<Popup<typeof certified>>(Popup);

  readonly value = input.required<readonly Omit<Certificate, 'validityperiod'>[]>();

  protected readonly certified = certified;
  protected readonly request = (validityperiod: string) =>
    post(
      '/esim/saveBulkBSNLCertificatedetails',
      this.value().map((device): Certificate => ({ ...device, validityperiod })),
    );
}
