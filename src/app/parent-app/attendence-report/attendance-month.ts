/** A child's attendance in one month ("yyyy-MM"). Each list contains days as "yyyy-MM-dd". */
export interface AttendanceMonth {
  month: string;
  absent: string[];
  present: string[];
  holiday: string[];
}
