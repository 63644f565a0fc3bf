import { Component, inject, input } from '@angular/core';
import { noMessage } from '@app/blocks/server-actions';
import { post } from '@app/services/server/request';
import { DealerSession } from '@app/services/session/dealer-session';
import { formatDeviceCount } from '../../shared/cards/device-count';
import { PlanComponent } from '../../shared/cards/plan.component';
import {
  manufacturerCompanyId,
  getNoResponseHint,
  buildTopupLine,
  topupSuccessText,
} from '../../shared/service-requests/request-lines';

/** Requests a top-up for one or more SIM cards. The user picks the number of months. */
@Component({
  selector: 'app-esim-topup-popup',
  imports: [PlanComponent],
  template: `
    <app-plan
      heading="Topup Request Validity"
      [about]="formatDeviceCount(requestLines())"
      [choices]="months"
      [request]="buildRequest"
      [successResponse]="successResponse"
      [noResponseHint]="noResponseHint"
    />
  `,
})
export class EsimTopupPopupComponent {
  private readonly userId = inject(DealerSession).dealer.userId;

  readonly value = input.required<readonly ReturnType<typeof buildTopupLine>[]>();
  protected readonly requestLines = this.value;

  protected readonly formatDeviceCount = formatDeviceCount;
  /** No message here, because the page that opened this popup shows one. */
  protected readonly successResponse = { [topupSuccessText]: noMessage };
  /** At most 11 months. For a full year, users request a renewal or an extension instead. */
  protected readonly months = Array.from({ length: 11 }, (_, i) => `${i + 1} Month`);
  protected readonly noResponseHint = getNoResponseHint('topup');
  protected readonly buildRequest = (topupvalidity: string) =>
    post(
      '/esim/saveEsimTopupRequest',
      this.requestLines().map(line => ({ ...line, topupvalidity })),
      { companyid: manufacturerCompanyId, dealerid: this.userId },
    );
}
