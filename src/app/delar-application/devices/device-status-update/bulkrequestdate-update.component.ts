import { Component, inject, input } from '@angular/core';
import { upToToday } from '@app/blocks/form/days';
import { recordForm } from '@app/blocks/record-form/record-form';
import { recordParts } from '@app/blocks/record-form/record-parts';
import { isoDate } from '@app/services/dates';
import { post } from '@app/services/server/request';
import { DealerSession } from '@app/services/session/dealer-session';
import { activationStage, CardStage } from '../../shared/cards/card-stages';
import { requestDateSaved } from './requestdate-update.component';

/** Changes the date of a service request for all of its devices. */
@Component({
  selector: 'app-bulkrequestdate-update',
  imports: [recordParts],
  template: `
    <app-record-form popup heading="Date for an entire request" [record]="date">
      <app-input label="Request number" inputmode="numeric" [formField]="date.entries.requestid" />
      <app-input label="Request date" type="date" [formField]="date.entries.requestdate" />
    </app-record-form>
  `,
})
export class BulkrequestdateUpdateComponent {
  private readonly user = inject(DealerSession).dealer;

  readonly selected = input.required<CardStage>();

  protected readonly date = recordForm({
    defaults: () => ({ requestid: '', requestdate: isoDate() }),
    rules: ({ requestdate }) => upToToday(requestdate),
    request: ({ requestid, requestdate }) => {
      const dated = { requestdate, createdby: this.user.companyId };
      return this.selected() === activationStage
        ? post('/esim/bulksaveEsimCARequestDate', { carequestid: requestid, ...dated })
        : post('/esim/bulksaveEsimRenewalRequestDate', {
            renewalno: this.selected(),
            renewalrequestid: requestid,
            ...dated,
          });
    },
    successResponse: requestDateSaved,
    safeToRepeat: true,
  });
}
