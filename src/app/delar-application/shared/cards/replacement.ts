import { Column } from '@app/blocks/data-grid/column';

/** A device that took the place of another one. */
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
  { field: 'dealername', title: 'Dealer Name', width: 120 },
  { field: 'oldiccidno1', title: 'Old ICCID 1', width: 180 },
  { field: 'oldiccidno2', title: 'Old ICCID 2', width: 180 },
  { field: 'iccidno1', title: 'New ICCID 1', width: 180 },
  { field: 'iccidno2', title: 'New ICCID 2', width: 180 },
  { field: 'oldimeino', title: 'Old IMEI', width: 150 },
  { field: 'imeino', title: 'New IMEI', width: 150, names: true },
  { field: 'vltdsno', title: 'VLTD No', width: 120 },
  { field: 'replaceddate', title: 'Replace Date', width: 120, kind: 'date' },
  { field: 'replacedby', title: 'Replaced by', width: 120 },
  { field: 'replacestatus', title: 'Replace Status', width: 130 },
];
