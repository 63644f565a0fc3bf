import { inject } from '@angular/core';
import { Answers } from '@app/blocks/answers';
import { sheetUpload } from '@app/blocks/sheet/sheet-upload';
import { dayText } from '@app/services/dates';
import { openPaths } from '@app/services/server/open-paths';
import { post, Request } from '@app/services/server/request';
import { DealerSession } from '@app/services/session/dealer-session';
import { activation, CardStage } from './card-stages';

export interface StatusRow {
  imeino: string;
  cardactivationdate: string;
  cardenddate?: string;
  cardstatus: string;
  comment: string;
}

export type CommentRow = Pick<StatusRow, 'imeino' | 'comment'>;

/** A cell that is formatted as a date holds the number of the day, counted from the end of 1899. */
export const dayOfCell = (text: string) =>
  /^\d{5}(\.\d+)?$/.test(text) ? dayText(new Date(1899, 11, 30 + Math.floor(Number(text)))) : text;

/** The spreadsheets with statuses and comments of many cards at one stage. */
export function cardSheets(stage: CardStage) {
  const answers = inject(Answers);
  const createdby = inject(DealerSession).dealer.userId;
  const renewal = { renewalno: stage, createdby };
  const send = (request: Request, accepted: string) => answers.tell(request, { accepted });

  const statuses = sheetUpload<StatusRow>(
    {
      label: 'Status sheet',
      columns: {
        imeino: 'required',
        cardactivationdate: 'required',
        cardenddate: 'optional',
        cardstatus: 'required',
        comment: 'required',
      },
    },
    rows => {
      const dated = rows.map(({ imeino, cardactivationdate, cardenddate, ...rest }) => ({
        imeino,
        cardactivationdate: dayOfCell(cardactivationdate),
        ...(cardenddate && { cardenddate: dayOfCell(cardenddate) }),
        ...rest,
      }));
      return stage === activation
        ? send(post('/esim/saveEsimCAStatusUpdate', dated, { createdby }), 'Esim CA Status Saved Successfully')
        : send(post(openPaths.renewalStatuses, dated, renewal), 'Esim Renewal Status Saved Successfully');
    },
  );
  const comments = sheetUpload<CommentRow>(
    { label: 'Comment sheet', columns: { imeino: 'required', comment: 'required' } },
    rows =>
      stage === activation
        ? send(post(openPaths.activationComments, rows, { createdby }), 'Esim CA Comment Saved Successfully')
        : send(post(openPaths.renewalComments, rows, renewal), 'Esim Renewal Comment Saved Successfully'),
  );
  return [statuses, comments];
}
