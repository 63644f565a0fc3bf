import { FieldColumn } from '@app/blocks/data-grid/column';
import { EsimDevice } from './esim-device';

/**
 * Columns for a card's first two SIM profiles. The first ICCID is the row header, unless an earlier column already is.
 */
export const profileColumns: readonly FieldColumn<EsimDevice>[] = [
  { field: 'iccidno1', title: 'ICCID No 1', rowHeader: true },
  { field: 'sim1', title: 'SIM 1' },
  { field: 'provider1', title: 'Provider 1' },
  { field: 'imsi1', title: 'IMSI 1' },
  { field: 'iccidno2', title: 'ICCID No 2' },
  { field: 'sim2', title: 'SIM 2' },
  { field: 'provider2', title: 'Provider 2' },
  { field: 'imsi2', title: 'IMSI 2' },
];
