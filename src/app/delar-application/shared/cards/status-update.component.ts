import { Component, input } from '@angular/core';
import { upToToday } from '@app/blocks/form/days';
import { recordForm } from '@app/blocks/record-form/record-form';
import { recordParts } from '@app/blocks/record-form/record-parts';
import { toIsoDate, toDateFieldValue } from '@app/services/dates';
import { textOrEmpty } from '@app/services/missing-values';
import { post } from '@app/services/server/request';
import { activationStage, CardStage, cardStatuses, endDateSetByServer, StagedDevice } from './card-stages';
import { showAsReceived } from '../show-as-received';

/**
 * Form for updating a card's status, either for its activation or for one of its renewals. The server works out the end
 * date.
 */
@Component({
  selector: 'app-status-update',
  imports: [recordParts],
  template: `
    @let entries = statusForm.entries;
    <app-record-form popup heading="Card status" [subject]="device().imei" [record]="statusForm">
      <app-input label="Card activation date" type="date" [formField]="entries.cardactivationdate" />
      <app-field label="Card end date">
        <input readonly placeholder="Set by the server" [value]="device().cardenddate ?? ''" />
      </app-field>
      <app-choice-field label="Card status" [choices]="statuses" [formField]="entries.cardstatus" />
      <app-input label="Comment" [lines]="2" [formField]="entries.comment" />
    </app-record-form>
  `,
})
export class StatusUpdateComponent {
  readonly statusupdate = input.required<StagedDevice>();
  protected readonly device = this.statusupdate;
  readonly nexttab = input.required<CardStage>();
  private readonly stage = this.nexttab;

  protected readonly statuses = cardStatuses;

  protected readonly statusForm = recordForm({
    editedRecord: this.device,
    defaults: () => ({ cardactivationdate: '', cardstatus: '', comment: '' }),
    fromRecord: ({ cardactivationdate, cardstatus, purcomment }) => {
      const comment = purcomment ?? '';
      const wasActivated = !!textOrEmpty(cardactivationdate) && !!textOrEmpty(cardstatus);
      if (!wasActivated) return { cardactivationdate: toIsoDate(), cardstatus: 'Active', comment };
      // Default to the existing activation date, because a new one would make the server recalculate the end date.
      return { cardactivationdate: toDateFieldValue(cardactivationdate), cardstatus, comment };
    },
    rules: ({ cardactivationdate }) => upToToday(cardactivationdate),
    request: ({ cardactivationdate, cardstatus, comment }) => {
      // The server expects `createdby` to be the user who created the service request, not the current user.
      const { iccidno1: iccidno, createdby: requestCreator } = this.device();
      const status = {
        iccidno,
        cardactivationdate,
        cardenddate: endDateSetByServer,
        cardstatus,
        comment,
        createdby: requestCreator,
      };
      const isActivation = this.stage() === activationStage;
      if (isActivation) return post('/esim/saveEsimCAStatus', status);
      // For renewals, the stage is the renewal number.
      const renewalno = String(this.stage());
      return post('/esim/saveEsimRenewalStatus', { renewalno, ...status });
    },
    successResponse: showAsReceived('Esim CA Status Saved Successfully', 'Esim Renewal Status Saved Successfully'),
    loader: false,
  });
}
