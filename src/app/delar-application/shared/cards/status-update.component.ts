import { Component, input } from '@angular/core';
import { upToToday } from '@app/blocks/form/days';
import { recordForm } from '@app/blocks/record-form/record-form';
import { recordParts } from '@app/blocks/record-form/record-parts';
import { isoDate, toDateFieldValue } from '@app/services/dates';
import { textOrEmpty } from '@app/services/missing-values';
import { post } from '@app/services/server/request';
import { activationStage, CardStage, cardStatuses, StagedDevice } from './card-stages';

/** Updates the status of a device's card at a stage. The server calculates the end date. */
@Component({
  selector: 'app-status-update',
  imports: [recordParts],
  template: `
    @let entries = statusForm.entries;
    <app-record-form popup heading="Card status" [subject]="statusupdate().imei" [record]="statusForm">
      <app-input label="Card activation date" type="date" [formField]="entries.cardactivationdate" />
      <app-field label="Card end date">
        <input readonly placeholder="Set by the server" [value]="statusupdate().cardenddate ?? ''" />
      </app-field>
      <app-choice-field label="Card status" [choices]="statuses" [formField]="entries.cardstatus" />
      <app-input label="Comment" [lines]="2" [formField]="entries.comment" />
    </app-record-form>
  `,
})
export class StatusUpdateComponent {
  readonly statusupdate = input.required<StagedDevice>();
  readonly nexttab = input.required<CardStage>();

  protected readonly statuses = cardStatuses;

  protected readonly statusForm = recordForm({
    record: this.statusupdate,
    defaults: () => ({ cardactivationdate: '', cardstatus: '', comment: '' }),
    fromRecord: ({ cardactivationdate, cardstatus, purcomment }) => {
      const comment = purcomment ?? '';
      const wasActivated = textOrEmpty(cardactivationdate) && textOrEmpty(cardstatus);
      if (!wasActivated) return { cardactivationdate: isoDate(), cardstatus: 'Active', comment };
      // Keep the activation date, because another date would restart the term.
      return { cardactivationdate: toDateFieldValue(cardactivationdate), cardstatus, comment };
    },
    rules: ({ cardactivationdate }) => upToToday(cardactivationdate),
    request: ({ cardactivationdate, cardstatus, comment }) => {
      const { iccidno1: iccidno, createdby } = this.statusupdate();
      const status = { iccidno, cardactivationdate, cardenddate: '', cardstatus, comment, createdby };
      const isActivation = this.nexttab() === activationStage;
      return isActivation
        ? post('/esim/saveEsimCAStatus', status)
        : post('/esim/saveEsimRenewalStatus', { renewalno: String(this.nexttab()), ...status });
    },
    successResponse: {
      'Esim CA Status Saved Successfully': 'Esim CA Status Saved Successfully',
      'Esim Renewal Status Saved Successfully': 'Esim Renewal Status Saved Successfully',
    },
    loader: false,
  });
}
