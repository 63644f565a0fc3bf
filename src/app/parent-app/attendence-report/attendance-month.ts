/** The days of a month ("yyyy-MM") on which a child came to school, did not, or was free. */
export interface AttendanceMonth {
  month: string;
  absent: string[];
  present: string[];
  holiday: string[];
}
