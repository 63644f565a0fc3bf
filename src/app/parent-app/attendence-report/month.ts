import { isoDate } from '@app/services/dates';
import type { AttendanceMonth } from './attendance-month';

/** The cells of a month's calendar, which begins on a Sunday: blank ones, then its days ("yyyy-MM-dd"). */
export function calendarOf(month: Date) {
  const [year, number] = [month.getFullYear(), month.getMonth()];
  const count = new Date(year, number + 1, 0).getDate();
  const days = Array.from({ length: count }, (_, i) => isoDate(new Date(year, number, i + 1)));
  return [...Array.from({ length: new Date(year, number, 1).getDay() }, () => ''), ...days];
}

/** What is known of a day. Each list marks its days by itself; one that stands in two was a day at school. */
export function markOf(
  day: string,
  { present, absent, holiday }: Pick<AttendanceMonth, 'present' | 'absent' | 'holiday'>,
) {
  if (present.includes(day)) return 'present';
  if (absent.includes(day)) return 'absent';
  return holiday.includes(day) ? 'holiday' : '';
}
