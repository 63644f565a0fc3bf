import { inject } from '@angular/core';
import { ServerActions, anySuccess } from '@app/blocks/server-actions';
import { Column } from '@app/blocks/data-grid/column';
import { searchResource } from '@app/blocks/list-page/search-resource';
import { Question, Questions } from '@app/blocks/questions';
import { SheetOptions, sheetUpload } from '@app/blocks/sheet/sheet-upload';
import { get, Request } from '@app/services/server/request';
import { DealerSession } from '@app/services/session/dealer-session';

/** A device found by box number or IMEI. */
export interface FoundDevice {
  imeino: string;
  iccidno1: string;
  iccidno2: string;
  vltdsno: string;
  /** The box number, not the device's own serial number. */
  serialno: string;
  dealername: string;
}

export const foundDeviceColumns: Column<FoundDevice>[] = [
  { field: 'imeino', title: 'IMEI No' },
  { field: 'iccidno1', title: 'ICCID No 1' },
  { field: 'iccidno2', title: 'ICCID No 2' },
  { field: 'vltdsno', title: 'VLTD No' },
  { field: 'serialno', title: 'Box No' },
  { field: 'dealername', title: 'Dealer Name' },
];

export const createDeviceSearch = () =>
  searchResource<FoundDevice, 'boxno' | 'imeino'>({
    fields: { boxno: { label: 'Box No', kind: 'id' }, imeino: { label: 'IMEI', kind: 'number' } },
    validate: ({ boxno, imeino }) => (boxno || imeino ? undefined : 'Enter the Box No or Imei No'),
    request: ({ boxno, imeino }) => get('/esim/getImeiNoDetails', { boxno, imeino }),
  });

/** Points users to the list of replacements, because the device search doesn't show which devices were replaced. */
export const checkReplacementHint = 'Please check the replacements to see what was saved.';

export const removalQuestion: Question = { header: 'Remove', message: 'Are you sure you want to remove?' };

/**
 * Returns a function that takes a device back from its dealer. It resolves to whether the server confirmed the return.
 */
export function createDeviceReturnAction() {
  const serverActions = inject(ServerActions);
  const dealername = inject(DealerSession).dealer.userId;
  return ({ imeino }: FoundDevice) =>
    serverActions.submit(get('/esim/deleteimeino', { imeino, dealername }), {
      successResponse: 'Device Successfully Removed',
      skipRetryConfirmation: true,
      noResponseHint: 'Please check the list to see whether the dealer still has it.',
    });
}

/**
 * Creates a spreadsheet upload for a list of devices. The user has to confirm before we send the list. Once the server
 * accepts or refuses it, we show the server's message and remove the file.
 */
export function createConfirmedUpload<R extends object>(
  columns: SheetOptions<R>['columns'],
  buildRequest: (rows: R[]) => Request,
  noResponseHint: string,
) {
  const serverActions = inject(ServerActions);
  const questions = inject(Questions);
  const question = {
    header: 'Confirm',
    message: 'Are you sure, you want to submit?',
    okLabel: 'Yes',
    cancelLabel: 'No',
  };
  return sheetUpload<R>(
    { chooseLabel: 'List of devices', columns, messages: { wrongFile: 'please insert only excel file (.xlsx)' } },
    async rows => {
      const isConfirmed = await questions.ask(question);
      if (!isConfirmed) return false;
      const { accepted, text } = await serverActions.send(buildRequest(rows), {
        successResponse: anySuccess(),
        noResponseHint,
      });
      // Remove the file even after a refusal. Keep it only if there was no clear response, so that the user can try
      // again.
      const mustRemoveFile = accepted || !!text;
      return mustRemoveFile;
    },
  );
}
