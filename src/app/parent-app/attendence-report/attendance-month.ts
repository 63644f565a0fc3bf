/** The days of a month ("yyyy-MM") on which a child was at school, was absent or had a holiday. */
export interface AttendanceMonth {
  month: string;
  absent: string[];
  present: string[];
  holiday: string[];
}
