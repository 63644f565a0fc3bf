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
  /** Optional in the renewal sheets on the "Card data upload" page. */
  cardstatus?: string;
  comment: string;
}

export type CommentRow = Pick<StatusRow, 'imeino' | 'comment'>;

/**
 * Creates a spreadsheet upload that updates the status of many SIM cards at once. `stage` is the activation or renewal
 * that the new statuses apply to.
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
    // We've already dealt with activations above, so `stage` is a renewal number here.
    const renewalNumber = stage;
    const request = post(serverPaths.renewalStatuses, rows, { renewalno: renewalNumber, createdby });
    return serverActions.submit(request, {
      successResponse: anySuccess({ message: 'Esim Renewal Status Saved Successfully' }),
      skipRetryConfirmation: true,
    });
  });
}

/**
 * Creates a spreadsheet upload that adds comments to many SIM cards at once. `stage` is the activation or renewal that
 * the comments are about.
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
    // We've already dealt with activations above, so `stage` is a renewal number here.
    const renewalNumber = stage;
    const request = post(serverPaths.renewalComments, rows, { renewalno: renewalNumber, createdby });
    return serverActions.submit(request, {
      successResponse: anySuccess({ message: 'Esim Renewal Comment Saved Successfully' }),
    });
  });
}

/** Creates both spreadsheet uploads for a stage: one for card statuses and one for comments. */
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
