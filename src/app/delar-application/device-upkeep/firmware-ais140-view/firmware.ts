import { Column } from '@app/blocks/data-grid/column';

/** A firmware version for the AIS-140 devices in a state, e.g. Karnataka. */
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
