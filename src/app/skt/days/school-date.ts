/**
 * A range of days with a rule: the school is open or closed, or notifications are or aren't sent. Includes the first
 * and the last day.
 */
export interface SchoolDate {
  id: string;
  fromDate: string;
  toDate: string;
  /** "Enable" (open), "Disable" (closed), "Notification Send" or "Notification Not Send". */
  type: string;
  reason: string;
}
