import { toIsoDate } from '@app/services/dates';
import type { AttendanceMonth } from './attendance-month';

/**
 * Returns the cells of a month's calendar: the days as "yyyy-MM-dd", after enough blank cells to put the first day
 * under its weekday.
 */
export function buildCalendarCells(dateInMonth: Date) {
  const year = dateInMonth.getFullYear();
  const month = dateInMonth.getMonth();
  const firstWeekday = new Date(year, month, 1).getDay();
  const lastDay = new Date(year, month + 1, 0).getDate();

  const blankCells = Array.from({ length: firstWeekday }, () => '');
  const days = Array.from({ length: lastDay }, (_, i) => toIsoDate(new Date(year, month, i + 1)));
  return [...blankCells, ...days];
}

/**
 * Returns the child's attendance on a day, or an empty string if it's unknown. If a day is in several lists, "present"
 * takes precedence, then "absent".
 */
export function getAttendanceMark(day: string, { present, absent, holiday }: Omit<AttendanceMonth, 'month'>) {
  if (present.includes(day)) return 'present';
  if (absent.includes(day)) return 'absent';
  return holiday.includes(day) ? 'holiday' : '';
}
