import type { LiveRecord } from '@app/services/live/live-record';

/** A child of the logged-in parent. */
export interface Child {
  stin: string;
  /** Servers write the name under either of these. */
  studentName1?: string;
  studentName?: string;
  classId?: string;
  sectionId?: string;
  /** The names of the stops where the child gets on and off; empty without a bus in that direction. */
  pickupStop?: string;
  dropStop?: string;
  /** The routes that these stops are on. */
  pickupRoute?: string;
  dropRoute?: string;
  /** The child's bus, where it has one. */
  SelectedVin?: SchoolBus | null;
}

/** A bus, mostly with its last report. Some requests want its VIN under the second name. */
export type SchoolBus = Pick<LiveRecord, 'vin' | 'make' | 'model' | 'imeiNo'> &
  Partial<LiveRecord> & { dashboardVin: string };

export const nameOf = ({ studentName1, studentName, stin }: Child) => studentName1 || studentName || `Student ${stin}`;
