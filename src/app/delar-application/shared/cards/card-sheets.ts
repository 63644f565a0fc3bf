import { inject } from '@angular/core';
import { Answers, ownWords } from '@app/blocks/answers';
import { SheetOptions, sheetUpload } from '@app/blocks/sheet/sheet-upload';
import { openPaths } from '@app/services/server/open-paths';
import { post } from '@app/services/server/request';
import { DealerSession } from '@app/services/session/dealer-session';
import { activation, CardStage, cardStatuses } from './card-stages';

export interface StatusRow {
  imeino: string;
  cardactivationdate: string;
  cardenddate?: string;
  /** Missing in sheets that only tell of active cards. */
  cardstatus?: string;
  comment: string;
}

export type CommentRow = Pick<StatusRow, 'imeino' | 'comment'>;

/** Sends the statuses of many cards at one stage. */
export function statusSheet(stage: CardStage, options: Omit<SheetOptions<StatusRow>, 'label'>) {
  const answers = inject(Answers);
  const createdby = inject(DealerSession).dealer.userId;
  const known = {
    holds: { cardstatus: cardStatuses },
    days: { cardactivationdate: 'upToToday', cardenddate: { notBefore: 'cardactivationdate' } },
    label: 'Status sheet',
  } as const;
  return sheetUpload<StatusRow>({ ...options, ...known }, rows =>
    stage === activation
      ? answers.tell(post('/esim/saveEsimCAStatusUpdate', rows, { createdby }), {
          accepted: 'Esim CA Status Saved Successfully',
          repeatable: true,
        })
      : answers.tell(post(openPaths.renewalStatuses, rows, { renewalno: stage, createdby }), {
          accepted: ownWords('Esim Renewal Status Saved Successfully'),
          repeatable: true,
        }),
  );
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
            accepted: ownWords('Esim CA Comment Saved Successfully'),
          })
        : answers.tell(post(openPaths.renewalComments, rows, { renewalno: stage, createdby }), {
            accepted: ownWords('Esim Renewal Comment Saved Successfully'),
          }),
  );
  return [statuses, comments];
}
