import { isoDate } from '@app/services/dates';
import type { AttendanceMonth } from './attendance-month';

/** Returns the cells of a month's calendar: blank cells before the first day, then the days ("yyyy-MM-dd"). */
export function calendarOf(month: Date) {
  const [year, number] = [month.getFullYear(), month.getMonth()];
  const count = new Date(year, number + 1, 0).getDate();
  const days = Array.from({ length: count }, (_, i) => isoDate(new Date(year, number, i + 1)));
  return [...Array.from({ length: new Date(year, number, 1).getDay() }, () => ''), ...days];
}

/** Returns the attendance on a day. A day that is in several lists counts as a day at school. */
export function markOf(
  day: string,
  { present, absent, holiday }: Pick<AttendanceMonth, 'present' | 'absent' | 'holiday'>,
) {
  if (present.includes(day)) return 'present';
  if (absent.includes(day)) return 'absent';
  return holiday.includes(day) ? 'holiday' : '';
}
