import { Component, input } from '@angular/core';
import { readonly, SchemaPathTree } from '@angular/forms/signals';
import { upToDaysAgo } from '@app/blocks/form/days';
import { RecordForm } from '@app/blocks/record-form/record-form';
import { recordParts } from '@app/blocks/record-form/record-parts';
import { toIsoDate } from '@app/services/dates';
import { cardStatuses, endDateSetByServer } from './card-stages';
import { EsimDevice } from './esim-device';

interface CardStatus {
  cardactivationdate: string;
  cardenddate: string;
  cardstatus: string;
  comment: string;
}

/**
 * Form options for updating the status of one or more cards. The activation date can be at most `maxDaysAgo` days ago.
 */
export const buildStatusFormOptions = (maxDaysAgo: number) => ({
  defaults: (): CardStatus => ({
    cardactivationdate: toIsoDate(),
    cardenddate: toIsoDate(),
    cardstatus: 'Active',
    comment: '',
  }),
  optionalFields: ['cardenddate' as const],
  rules: ({ cardactivationdate, cardenddate }: SchemaPathTree<CardStatus>) => {
    upToDaysAgo(cardactivationdate, maxDaysAgo);
    readonly(cardenddate);
  },
});

/** Initial form values for a single card. Only the end date and the latest comment come from the card itself. */
export const toCardStatus = ({ cardenddate, purcomment }: EsimDevice): CardStatus => ({
  cardactivationdate: toIsoDate(),
  cardenddate: cardenddate ?? '',
  cardstatus: 'Active',
  comment: purcomment ?? '',
});

export const buildStatusChange = ({ cardactivationdate, cardstatus, comment }: CardStatus) => ({
  cardactivationdate,
  cardenddate: endDateSetByServer,
  cardstatus,
  comment,
});

/** Form for updating the status of one or more cards. */
@Component({
  selector: 'app-status-form',
  imports: [recordParts],
  template: `
    @let entries = record().entries;
    <app-record-form popup heading="Card status" [subject]="devices()" [record]="record()">
      <app-input label="Card activation date" type="date" [formField]="entries.cardactivationdate" />
      @if (record().editedRecord()) {
        <app-input label="Card end date" hint="Set by the server" type="date" [formField]="entries.cardenddate" />
      }
      <app-choice-field label="Card status" [choices]="statuses" [formField]="entries.cardstatus" />
      <app-input label="Comment" [lines]="2" [formField]="entries.comment" />
    </app-record-form>
  `,
})
export class StatusFormComponent {
  readonly record = input.required<RecordForm<unknown, CardStatus>>();
  /** Shown in the heading: an IMEI, or a count such as "3 devices". */
  readonly devices = input.required<string>();

  protected readonly statuses = cardStatuses;
}
