import type { LiveRecord } from '@app/services/live/live-record';

/** A child of the logged-in parent. */
export interface Child {
  stin: string;
  /** The child's name. Servers use either of these two keys. */
  studentName1?: string;
  studentName?: string;
  classId?: string;
  sectionId?: string;
  /** Names of the stops where the child gets on and off. Empty if the child takes no bus in that direction. */
  pickupStop?: string;
  dropStop?: string;
  /** Names of the routes that the child takes to school and back home. */
  pickupRoute?: string;
  dropRoute?: string;
  /** The child's bus. `null` or missing if the child takes none. */
  SelectedVin?: SchoolBus | null;
}

/** A school bus, usually with its last position and status. */
export type SchoolBus = Pick<LiveRecord, 'vin' | 'make' | 'model' | 'imeiNo'> &
  Partial<LiveRecord> & {
    /** The same value as `vin`. Requests for the routes and the track of the bus use this key. */
    dashboardVin: string;
  };

/** Returns the child's name, or a text such as "Student 12" if the school has not entered one. */
export const getChildName = ({ studentName1, studentName, stin }: Child) =>
  studentName1 || studentName || `Student ${stin}`;
