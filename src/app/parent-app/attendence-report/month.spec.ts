import { expect, it } from 'vitest';
import { calendarOf, markOf } from './month';

it.each([
  ['February of a leap year', new Date(2024, 1, 29), 4, 29],
  ['a month that begins on a Sunday', new Date(2024, 8, 15), 0, 30],
  ['a month that begins on a Saturday', new Date(2024, 5, 30), 6, 30],
])('lays out %s', (_, month, blank, days) => {
  const cells = calendarOf(month);
  expect(cells.findIndex(Boolean)).toBe(blank);
  expect(cells.length - blank).toBe(days);
  expect(cells.at(-1)).toMatch(new RegExp(`-${days}$`));
});

it('marks the days of each list, also while another is empty', () => {
  const month = { present: ['2024-03-01', '2024-03-04'], absent: [], holiday: ['2024-03-02', '2024-03-04'] };
  const marks = ['2024-03-01', '2024-03-02', '2024-03-04', '2024-03-05', ''].map(day => markOf(day, month));
  expect(marks).toEqual(['present', 'holiday', 'present', '', '']);
});
