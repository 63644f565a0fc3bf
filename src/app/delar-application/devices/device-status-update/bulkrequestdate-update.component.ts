import { Component, inject, input } from '@angular/core';
import { upToToday } from '@app/blocks/form/days';
import { recordForm } from '@app/blocks/record-form/record-form';
import { recordParts } from '@app/blocks/record-form/record-parts';
import { toIsoDate } from '@app/services/dates';
import { post } from '@app/services/server/request';
import { DealerSession } from '@app/services/session/dealer-session';
import { activationStage, CardStage } from '../../shared/cards/card-stages';
import { requestDateSuccessTexts } from './requestdate-update.component';

/** Changes the request date for every device in an activation or renewal request. */
@Component({
  selector: 'app-bulkrequestdate-update',
  imports: [recordParts],
  template: `
    <app-record-form popup heading="Date for an entire request" [record]="requestDateForm">
      <app-input label="Request number" inputmode="numeric" [formField]="requestDateForm.entries.requestid" />
      <app-input label="Request date" type="date" [formField]="requestDateForm.entries.requestdate" />
    </app-record-form>
  `,
})
export class BulkrequestdateUpdateComponent {
  private readonly companyId = inject(DealerSession).dealer.companyId;

  readonly selected = input.required<CardStage>();
  private readonly stage = this.selected;

  protected readonly requestDateForm = recordForm({
    defaults: () => ({ requestid: '', requestdate: toIsoDate() }),
    rules: ({ requestdate }) => upToToday(requestdate),
    request: ({ requestid, requestdate }) => {
      // Here, `createdby` is the company's ID. The request for a single device sends the user's ID instead.
      const companyAsCreator = this.companyId;
      const change = { requestdate, createdby: companyAsCreator };
      const stage = this.stage();
      if (stage === activationStage) {
        return post('/esim/bulksaveEsimCARequestDate', { carequestid: requestid, ...change });
      }
      // Every other stage is a renewal, and its value (1 to 5) is the renewal number.
      const renewalNumber = stage;
      return post('/esim/bulksaveEsimRenewalRequestDate', {
        renewalno: renewalNumber,
        renewalrequestid: requestid,
        ...change,
      });
    },
    successResponse: requestDateSuccessTexts,
    isIdempotent: true,
  });
}
