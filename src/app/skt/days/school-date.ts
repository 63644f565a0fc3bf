/**
 * A date range with a special rule: the school is open or closed, or it does or doesn't send notifications. Includes
 * the first and last day.
 */
export interface SchoolDate {
  id: string;
  fromDate: string;
  toDate: string;
  /** "Enable" (open), "Disable" (closed), "Notification Send" or "Notification Not Send". */
  type: string;
  reason: string;
}
