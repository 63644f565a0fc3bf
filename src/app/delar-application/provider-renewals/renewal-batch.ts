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

/** A card with the device that it is in. */
export interface CardDevice {
  vltd: string;
  iccidno1: string;
  sim1: string;
  sim2: string;
  imei: string;
  dealerid: string;
}

/** A card of a renewal batch (RSU), and the service request (SR) that the provider made of it. */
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

export const lineColumns: FieldColumn<BatchLine>[] = [
  ...deviceColumns,
  { field: 'srno', title: 'SR NO' },
  { field: 'srdate', title: 'SR Date', kind: 'date' },
  { field: 'srstatus', title: 'SR Status' },
];

export const linesOf = (rsuid: string) => get('/sensorise/getSensoriseRSU', { rsuid });

/** Sent again, a batch that the server has taken after all would renew its cards twice. */
export const batchSaved = {
  accepted: 'Renewal Saved Successfully',
  howToCheck: 'Please check Renewal batches to see whether the batch was saved.',
} as const;

/** Sends cards to the provider together, and tells whether the server has taken them. */
export function renewalBatches() {
  const serverActions = inject(ServerActions);
  const createdby = inject(DealerSession).dealer.companyId;
  return (cards: BatchEntry[]) =>
    serverActions.submit(post('/sensorise/saveSensoriseRSU', cards, { createdby }), batchSaved);
}

/** Makes a batch of the cards in a spreadsheet. Whoever wants it is told what came of that. */
export function batchSheet(tell: (isSaved: boolean, cards: BatchEntry[]) => unknown) {
  const save = renewalBatches();
  return sheetUpload<BatchEntry>({ columns: { iccid: 'required' }, label: 'Choose cards' }, async cards => {
    const isSaved = await save(cards);
    void tell(isSaved, cards);
    return isSaved;
  });
}
