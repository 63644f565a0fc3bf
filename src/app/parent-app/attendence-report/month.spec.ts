import { expect, it } from 'vitest';
import { buildCalendarCells, getAttendanceMark } from './month';

it.each([
  ['February of a leap year', new Date(2024, 1, 29), 4, 29],
  ['a month that begins on a Sunday', new Date(2024, 8, 15), 0, 30],
  ['a month that begins on a Saturday', new Date(2024, 5, 30), 6, 30],
])('lays out %s', (_, dateInMonth, blankCellCount, dayCount) => {
  const cells = buildCalendarCells(dateInMonth);
  const firstDayIndex = cells.findIndex(cell => cell !== '');
  expect(firstDayIndex).toBe(blankCellCount);
  expect(cells.length - blankCellCount).toBe(dayCount);
  expect(cells.at(-1)).toMatch(new RegExp(`-${dayCount}$`));
});

it('marks the days of each list, also while another is empty', () => {
  const month = { present: ['2024-03-01', '2024-03-04'], absent: [], holiday: ['2024-03-02', '2024-03-04'] };
  const marks = ['2024-03-01', '2024-03-02', '2024-03-04', '2024-03-05', ''].map(day => getAttendanceMark(day, month));
  expect(marks).toEqual(['present', 'holiday', 'present', '', '']);
});
