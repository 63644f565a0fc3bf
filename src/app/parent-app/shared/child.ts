import type { LiveRecord } from '@app/services/live/live-record';

/** A child of the logged-in parent. */
export interface Child {
  stin: string;
  /** The child's name. Servers send it under either of these two keys. */
  studentName1?: string;
  studentName?: string;
  classId?: string;
  sectionId?: string;
  /**
   * Names of the stops where the child is picked up and dropped off. Empty if the child doesn't take a bus in that
   * direction.
   */
  pickupStop?: string;
  dropStop?: string;
  /** Names of the routes that the child takes to school and back home. */
  pickupRoute?: string;
  dropRoute?: string;
  /** The child's bus. `null` or missing if the child doesn't take one. */
  SelectedVin?: SchoolBus | null;
}

/** A school bus, usually with its last position and status. */
export type SchoolBus = Pick<LiveRecord, 'vin' | 'make' | 'model' | 'imeiNo'> &
  Partial<LiveRecord> & {
    /** Same value as `vin`. The overview page sends this one when it requests the bus's routes and track. */
    dashboardVin: string;
  };

/** Returns the child's name, or a placeholder such as "Student 12" if there is none. */
export const getChildName = ({ studentName1, studentName, stin }: Child) =>
  studentName1 || studentName || `Student ${stin}`;
