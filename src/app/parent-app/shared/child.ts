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
  /** The routes of these stops. */
  pickupRoute?: string;
  dropRoute?: string;
  /** The child's bus, if it takes one. */
  SelectedVin?: SchoolBus | null;
}

/** A school bus, usually with its last position and status. */
export type SchoolBus = Pick<LiveRecord, 'vin' | 'make' | 'model' | 'imeiNo'> &
  Partial<LiveRecord> & {
    /** The same value as `vin`. Requests for the routes of the bus use this one. */
    dashboardVin: string;
  };

/** If the school has not entered a name, returns a text such as "Student 12". */
export const getChildName = ({ studentName1, studentName, stin }: Child) =>
  studentName1 || studentName || `Student ${stin}`;
