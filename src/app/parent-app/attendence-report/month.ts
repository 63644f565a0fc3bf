import { toIsoDate } from '@app/services/dates';
import type { AttendanceMonth } from './attendance-month';

/** Returns the cells of a month's calendar: blank cells before the first day, then the days ("yyyy-MM-dd"). */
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
 * Returns the attendance on a day, or an empty string if it is unknown. If a day is in several lists, "present" takes
 * precedence, then "absent".
 */
export function getAttendanceMark(day: string, { present, absent, holiday }: Omit<AttendanceMonth, 'month'>) {
  if (present.includes(day)) return 'present';
  if (absent.includes(day)) return 'absent';
  return holiday.includes(day) ? 'holiday' : '';
}
