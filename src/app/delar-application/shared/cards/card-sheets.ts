import { inject } from '@angular/core';
import { ServerActions, anySuccess } from '@app/blocks/server-actions';
import { SheetOptions, sheetUpload } from '@app/blocks/sheet/sheet-upload';
import { serverPaths } from '@app/services/server/server-paths';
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

/**
 * Creates the upload of a spreadsheet with the new statuses of many cards. `stage` is the activation or renewal that
 * they belong to.
 */
export function createStatusUpload(stage: CardStage, options: Omit<SheetOptions<StatusRow>, 'chooseLabel'>) {
  const serverActions = inject(ServerActions);
  const createdby = inject(DealerSession).dealer.userId;
  const statusOptions = {
    formats: { cardstatus: cardStatuses },
    dates: { cardactivationdate: 'upToToday', cardenddate: { notBefore: 'cardactivationdate' } },
    chooseLabel: 'Status sheet',
  } as const;
  return sheetUpload<StatusRow>({ ...options, ...statusOptions }, rows => {
    if (stage === activationStage) {
      return serverActions.submit(post('/esim/saveEsimCAStatusUpdate', rows, { createdby }), {
        successResponse: 'Esim CA Status Saved Successfully',
        skipRetryConfirmation: true,
      });
    }
    // The activation was handled above, so `stage` is the number of a renewal.
    const renewalNumber = stage;
    const request = post(serverPaths.renewalStatuses, rows, { renewalno: renewalNumber, createdby });
    return serverActions.submit(request, {
      successResponse: anySuccess({ message: 'Esim Renewal Status Saved Successfully' }),
      skipRetryConfirmation: true,
    });
  });
}

/**
 * Creates the upload of a spreadsheet with comments on many cards. `stage` is the activation or renewal that they
 * belong to.
 */
function createCommentUpload(stage: CardStage) {
  const serverActions = inject(ServerActions);
  const createdby = inject(DealerSession).dealer.userId;
  const options: SheetOptions<CommentRow> = {
    chooseLabel: 'Comment sheet',
    columns: { imeino: 'required', comment: 'required' },
  };
  return sheetUpload<CommentRow>(options, rows => {
    if (stage === activationStage) {
      const request = post(serverPaths.activationComments, rows, { createdby });
      return serverActions.submit(request, {
        successResponse: anySuccess({ message: 'Esim CA Comment Saved Successfully' }),
      });
    }
    // The activation was handled above, so `stage` is the number of a renewal.
    const renewalNumber = stage;
    const request = post(serverPaths.renewalComments, rows, { renewalno: renewalNumber, createdby });
    return serverActions.submit(request, {
      successResponse: anySuccess({ message: 'Esim Renewal Comment Saved Successfully' }),
    });
  });
}

/** Creates both uploads, for the statuses of cards and for the comments on them. */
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
