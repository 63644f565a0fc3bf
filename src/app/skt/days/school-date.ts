/** A range of days on which the school is open or closed. Includes the first and the last day. */
export interface SchoolDate {
  id: string;
  fromDate: string;
  toDate: string;
  /** "Enable" (open), "Disable" (closed), "Notification Send" or "Notification Not Send". */
  type: string;
  reason: string;
}
