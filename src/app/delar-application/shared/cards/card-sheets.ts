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

/** Creates the upload for the statuses of many cards at one stage. */
export function createStatusUpload(stage: CardStage, options: Omit<SheetOptions<StatusRow>, 'chooseLabel'>) {
  const serverActions = inject(ServerActions);
  const createdby = inject(DealerSession).dealer.userId;
  const statusOptions = {
    formats: { cardstatus: cardStatuses },
    dates: { cardactivationdate: 'upToToday', cardenddate: { notBefore: 'cardactivationdate' } },
    chooseLabel: 'Status sheet',
  } as const;
  return sheetUpload<StatusRow>({ ...options, ...statusOptions }, rows => {
    const isActivation = stage === activationStage;
    const request = isActivation
      ? post('/esim/saveEsimCAStatusUpdate', rows, { createdby })
      : post(provisionalPaths.renewalStatuses, rows, { renewalno: stage, createdby });
    const successResponse = isActivation
      ? 'Esim CA Status Saved Successfully'
      : anySuccess('Esim Renewal Status Saved Successfully');
    return serverActions.submit(request, { successResponse, retryWithoutAsking: true });
  });
}

/** Creates the upload for the comments on many cards at one stage. */
function createCommentUpload(stage: CardStage) {
  const serverActions = inject(ServerActions);
  const createdby = inject(DealerSession).dealer.userId;
  const options: SheetOptions<CommentRow> = {
    chooseLabel: 'Comment sheet',
    columns: { imeino: 'required', comment: 'required' },
  };
  return sheetUpload<CommentRow>(options, rows => {
    const isActivation = stage === activationStage;
    const request = isActivation
      ? post(provisionalPaths.activationComments, rows, { createdby })
      : post(provisionalPaths.renewalComments, rows, { renewalno: stage, createdby });
    const successText = isActivation ? 'Esim CA Comment Saved Successfully' : 'Esim Renewal Comment Saved Successfully';
    return serverActions.submit(request, { successResponse: anySuccess(successText) });
  });
}

/** Creates the uploads for the statuses and the comments of many cards at one stage. */
export function createCardUploads(stage: CardStage) {
  const statusUpload = createStatusUpload(stage, {
    columns: {
      imeino: 'required',
      cardactivationdate: 'required',
      cardenddate: 'optional',
      cardstatus: 'required',
      comment: 'required',
    },
  });
  return [statusUpload, createCommentUpload(stage)];
}
