import { Column } from '@app/blocks/data-grid/column';

/** Firmware for the devices of a state. */
export interface Firmware {
  manufacture: string;
  serviceprovider: string;
  state: string;
  backendserver: string;
  reason: string;
  createddate: string;
  uploadfile: string | null;
}

export const firmwareColumns: Column<Firmware>[] = [
  { field: 'manufacture', title: 'Manufacture' },
  { field: 'serviceprovider', title: 'Service Provider' },
  { field: 'state', title: 'State', rowHeader: true },
  { field: 'backendserver', title: 'Backend Server' },
  { field: 'reason', title: 'Reason' },
  { field: 'createddate', title: 'Created Date', kind: 'date' },
];
