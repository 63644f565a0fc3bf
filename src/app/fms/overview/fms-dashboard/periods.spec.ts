import { expect, it } from 'vitest';
import { parseDay } from '@app/services/dates';
import { getPeriodDates, Period } from './periods';

it.each<[Period, string, string, string]>([
  ['Yesterday', '2021-03-01', '2021-02-28', '2021-02-28'],
  ['Last 7 Days', '2021-03-03', '2021-02-24', '2021-03-03'],
  ['Last 7 Days', '2024-03-03', '2024-02-25', '2024-03-03'],
  ['1 Month', '2021-01-15', '2020-12-15', '2021-01-15'],
  ['1 Month', '2021-05-31', '2021-05-01', '2021-05-31'],
  ['1 Month', '2021-03-30', '2021-03-02', '2021-03-30'],
])('asks for "%s" on %s from %s to %s', (period, today, fdate, tdate) => {
  expect(getPeriodDates(period, parseDay(today))).toEqual({ fdate, tdate });
});
