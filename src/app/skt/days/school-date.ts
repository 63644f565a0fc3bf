/** Days on which the school is open or closed, both ends included. */
export interface SchoolDate {
  id: string;
  fromDate: string;
  toDate: string;
  /** "Enable", "Disable", or whether parents are notified. */
  type: string;
  reason: string;
}
