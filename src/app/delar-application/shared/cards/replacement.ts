import { Column } from '@app/blocks/data-grid/column';

/** A device replacement, with details of the old and the new device. */
export interface Replacement {
  dealername: string;
  oldiccidno1: string;
  oldiccidno2: string;
  iccidno1: string;
  iccidno2: string;
  oldimeino: string;
  imeino: string;
  vltdsno: string;
  replaceddate: string;
  replacedby: string;
  replacestatus: string;
}

export const replacementColumns: Column<Replacement>[] = [
  { field: 'dealername', title: 'Dealer Name' },
  { field: 'oldiccidno1', title: 'Old ICCID 1' },
  { field: 'oldiccidno2', title: 'Old ICCID 2' },
  { field: 'iccidno1', title: 'New ICCID 1' },
  { field: 'iccidno2', title: 'New ICCID 2' },
  { field: 'oldimeino', title: 'Old IMEI' },
  { field: 'imeino', title: 'New IMEI', rowHeader: true },
  { field: 'vltdsno', title: 'VLTD No' },
  { field: 'replaceddate', title: 'Replace Date', kind: 'date' },
  { field: 'replacedby', title: 'Replaced by' },
  { field: 'replacestatus', title: 'Replace Status' },
];
