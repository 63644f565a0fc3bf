import { inject } from '@angular/core';
import { ServerActions, anySuccess } from '@app/blocks/server-actions';
import { SheetOptions, sheetUpload } from '@app/blocks/sheet/sheet-upload';
import { provisionalPaths } from '@app/services/server/provisional-paths';
import { post } from '@app/services/server/request';
import { DealerSession } from '@app/services/session/dealer-session';
import { activationStage, CardStage, cardStatuses } from './card-stages';

export interface StatusRow {
  imeino: string;
  cardactivationdate: string;
  cardenddate?: string;
  /** Missing in spreadsheets that contain only active cards. */
  cardstatus?: string;
  comment: string;
}

export type CommentRow = Pick<StatusRow, 'imeino' | 'comment'>;

/** Uploads the statuses of many cards at one stage. */
export function createStatusUpload(stage: CardStage, options: Omit<SheetOptions<StatusRow>, 'chooseLabel'>) {
  const serverActions = inject(ServerActions);
  const createdby = inject(DealerSession).dealer.userId;
  const known = {
    formats: { cardstatus: cardStatuses },
    dates: { cardactivationdate: 'upToToday', cardenddate: { notBefore: 'cardactivationdate' } },
    chooseLabel: 'Status sheet',
  } as const;
  return sheetUpload<StatusRow>({ ...options, ...known }, rows =>
    stage === activationStage
      ? serverActions.submit(post('/esim/saveEsimCAStatusUpdate', rows, { createdby }), {
          successResponse: 'Esim CA Status Saved Successfully',
          retryWithoutAsking: true,
        })
      : serverActions.submit(post(provisionalPaths.renewalStatuses, rows, { renewalno: stage, createdby }), {
          successResponse: anySuccess('Esim Renewal Status Saved Successfully'),
          retryWithoutAsking: true,
        }),
  );
}

/** The spreadsheets with statuses and comments of many cards at one stage. */
export function createCardUploads(stage: CardStage) {
  const serverActions = inject(ServerActions);
  const createdby = inject(DealerSession).dealer.userId;
  const statuses = createStatusUpload(stage, {
    columns: {
      imeino: 'required',
      cardactivationdate: 'required',
      cardenddate: 'optional',
      cardstatus: 'required',
      comment: 'required',
    },
  });
  const comments = sheetUpload<CommentRow>(
    { chooseLabel: 'Comment sheet', columns: { imeino: 'required', comment: 'required' } },
    rows =>
      stage === activationStage
        ? serverActions.submit(post(provisionalPaths.activationComments, rows, { createdby }), {
            successResponse: anySuccess('Esim CA Comment Saved Successfully'),
          })
        : serverActions.submit(post(provisionalPaths.renewalComments, rows, { renewalno: stage, createdby }), {
            successResponse: anySuccess('Esim Renewal Comment Saved Successfully'),
          }),
  );
  return [statuses, comments];
}
