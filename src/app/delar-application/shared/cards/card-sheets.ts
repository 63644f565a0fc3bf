import { inject } from '@angular/core';
import { Answers } from '@app/blocks/answers';
import { SheetOptions, sheetUpload } from '@app/blocks/sheet/sheet-upload';
import { dayText } from '@app/services/dates';
import { openPaths } from '@app/services/server/open-paths';
import { post } from '@app/services/server/request';
import { DealerSession } from '@app/services/session/dealer-session';
import { activation, CardStage } from './card-stages';

export interface StatusRow {
  imeino: string;
  cardactivationdate: string;
  cardenddate?: string;
  /** Missing in sheets that only tell of active cards. */
  cardstatus?: string;
  comment: string;
}

export type CommentRow = Pick<StatusRow, 'imeino' | 'comment'>;

/** A cell that is formatted as a date holds the number of the day, counted from the end of 1899. */
export const dayOfCell = (text: string) =>
  /^\d{5}(\.\d+)?$/.test(text) ? dayText(new Date(1899, 11, 30 + Math.floor(Number(text)))) : text;

/** Sends the statuses of many cards at one stage. */
export function statusSheet(stage: CardStage, options: Omit<SheetOptions<StatusRow>, 'label'>) {
  const answers = inject(Answers);
  const createdby = inject(DealerSession).dealer.userId;
  return sheetUpload<StatusRow>({ ...options, label: 'Status sheet' }, rows => {
    const dated = rows.map(({ imeino, cardactivationdate, cardenddate, ...rest }) => ({
      imeino,
      cardactivationdate: dayOfCell(cardactivationdate),
      ...(cardenddate && { cardenddate: dayOfCell(cardenddate) }),
      ...rest,
    }));
    return stage === activation
      ? answers.tell(post('/esim/saveEsimCAStatusUpdate', dated, { createdby }), {
          accepted: 'Esim CA Status Saved Successfully',
        })
      : answers.tell(post(openPaths.renewalStatuses, dated, { renewalno: stage, createdby }), {
          accepted: 'Esim Renewal Status Saved Successfully',
        });
  });
}

/** The spreadsheets with statuses and comments of many cards at one stage. */
export function cardSheets(stage: CardStage) {
  const answers = inject(Answers);
  const createdby = inject(DealerSession).dealer.userId;
  const statuses = statusSheet(stage, {
    columns: {
      imeino: 'required',
      cardactivationdate: 'required',
      cardenddate: 'optional',
      cardstatus: 'required',
      comment: 'required',
    },
  });
  const comments = sheetUpload<CommentRow>(
    { label: 'Comment sheet', columns: { imeino: 'required', comment: 'required' } },
    rows =>
      stage === activation
        ? answers.tell(post(openPaths.activationComments, rows, { createdby }), {
            accepted: 'Esim CA Comment Saved Successfully',
          })
        : answers.tell(post(openPaths.renewalComments, rows, { renewalno: stage, createdby }), {
            accepted: 'Esim Renewal Comment Saved Successfully',
          }),
  );
  return [statuses, comments];
}
