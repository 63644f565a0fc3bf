import { inject } from '@angular/core';
import { ServerActions } from '@app/blocks/server-actions';
import { FieldColumn } from '@app/blocks/data-grid/column';
import { sheetUpload } from '@app/blocks/sheet/sheet-upload';
import { get, post } from '@app/services/server/request';
import { DealerSession } from '@app/services/session/dealer-session';

/** A card to be renewed. */
export interface BatchEntry {
  iccid: string;
}

/** A card and the device it's in. */
export interface CardDevice {
  vltd: string;
  iccidno1: string;
  sim1: string;
  sim2: string;
  imei: string;
  dealerid: string;
}

/** A card in a renewal batch (RSU), with the provider's service request (SR) for it. */
export interface BatchLine extends CardDevice {
  srno: string;
  srdate: string;
  srstatus: string;
}

export const deviceColumns: FieldColumn<CardDevice>[] = [
  { field: 'vltd', title: 'VLTD No' },
  { field: 'iccidno1', title: 'ICCID NO', rowHeader: true },
  { field: 'sim1', title: 'SIM 1' },
  { field: 'sim2', title: 'SIM 2' },
  { field: 'imei', title: 'IMEI No' },
  { field: 'dealerid', title: 'Dealer' },
];

export const batchLineColumns: FieldColumn<BatchLine>[] = [
  ...deviceColumns,
  { field: 'srno', title: 'SR NO' },
  { field: 'srdate', title: 'SR Date', kind: 'date' },
  { field: 'srstatus', title: 'SR Status' },
];

export const buildBatchLinesRequest = (rsuid: string) => get('/sensorise/getSensoriseRSU', { rsuid });

/** Builds a batch of cards. If a spreadsheet or list contains a card twice, it must still only be renewed once. */
export const buildBatch = (iccids: string[]): BatchEntry[] => [...new Set(iccids)].map(iccid => ({ iccid }));

/**
 * If there's no clear response, users have to check whether the batch was saved before they try again. Otherwise, the
 * cards might be renewed twice.
 */
export const batchSubmitOptions = {
  successResponse: 'Renewal Saved Successfully',
  noResponseHint: 'Please check Renewal batches to see whether the batch was saved.',
} as const;

/**
 * Returns a function that sends a batch of cards to the provider for renewal. It resolves to whether the server
 * confirmed the batch.
 */
export function createBatchSender() {
  const serverActions = inject(ServerActions);
  const { companyId } = inject(DealerSession).dealer;
  return (cards: BatchEntry[]) =>
    serverActions.submit(post('/sensorise/saveSensoriseRSU', cards, { createdby: companyId }), batchSubmitOptions);
}

/**
 * Creates an upload for a spreadsheet of cards, which we send as a renewal batch. Calls `afterSending` even if the
 * server didn't confirm the batch.
 */
export function createBatchUpload(afterSending: (isSaved: boolean, cards: BatchEntry[]) => unknown) {
  const sendBatch = createBatchSender();
  return sheetUpload<BatchEntry>({ columns: { iccid: 'required' }, chooseLabel: 'Choose cards' }, async records => {
    const cards = buildBatch(records.map(({ iccid }) => iccid));
    const isSaved = await sendBatch(cards);
    void afterSending(isSaved, cards);
    return isSaved;
  });
}
