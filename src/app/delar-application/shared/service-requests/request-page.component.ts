import { Component, inject, input } from '@angular/core';
import { anySuccess, noMessage } from '@app/blocks/server-actions';
import { serverPaths } from '@app/services/server/server-paths';
import { post } from '@app/services/server/request';
import { DealerSession } from '@app/services/session/dealer-session';
import { formatDeviceCount } from '../cards/device-count';
import { PlanComponent } from '../cards/plan.component';
import { manufacturerCompanyId, buildRenewalLine, getNoResponseHint } from './request-lines';

/** Lets the user choose a validity period and request the renewal of the given cards. */
@Component({
  selector: 'app-request-page',
  imports: [PlanComponent],
  template: `<app-plan
    heading="Renewal Request Validity"
    [about]="formatDeviceCount(requestLines())"
    [request]="buildRequest"
    [successResponse]="successResponse"
    [noResponseHint]="noResponseHint"
  />`,
})
export class RequestPageComponent {
  private readonly dealerid = inject(DealerSession).dealer.userId;

  readonly value = input.required<readonly ReturnType<typeof buildRenewalLine>[]>();
  protected readonly requestLines = this.value;

  protected readonly formatDeviceCount = formatDeviceCount;
  /** Don't show a success message here, because `Invoicing.offerInvoice` shows one afterwards. */
  protected readonly successResponse = anySuccess({ message: noMessage });
  protected readonly noResponseHint = getNoResponseHint('renewal');
  protected readonly buildRequest = (validityperiod: string) => {
    const lines = this.requestLines().map(line => ({ ...line, validityperiod }));
    return post(serverPaths.renewalRequest, lines, {
      companyid: manufacturerCompanyId,
      dealerid: this.dealerid,
    });
  };
}
