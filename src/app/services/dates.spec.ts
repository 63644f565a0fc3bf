import { afterEach, expect, it } from 'vitest';
import {
  addDays,
  parseDay,
  toIsoDate,
  toDateFieldValue,
  toTimeFieldValue,
  formatAmPmTime,
  parseDateTime,
  formatDateTime,
  getMonthRange,
  formatTimeOrDate,
  formatTimeBetween,
  toSortableDate,
  getLastDayOfTerm,
} from './dates';

it('dates are added in calendar days, over the ends of months and leap years', () => {
  const leapDay = parseDay('2028-02-29 23:10:00');
  expect(toIsoDate(leapDay)).toBe('2028-02-29');
  expect(toIsoDate(addDays(leapDay, 1))).toBe('2028-03-01');
  expect(toIsoDate(getMonthRange(leapDay).from)).toBe('2028-02-01');
  expect(toIsoDate(getMonthRange(parseDay('2027-02-10')).to)).toBe('2027-02-28');
  expect(toIsoDate(getLastDayOfTerm(parseDay('2026-01-01')))).toBe('2026-12-31');
  expect(toIsoDate(getLastDayOfTerm(parseDay('2026-12-25'), 2))).toBe('2028-12-24');
});

it.each([
  [3725, '01:02:05'],
  [360_000, '100:00:00'],
  [0, '00:00:00'],
])('%i seconds are %s', (seconds, text) => expect(formatTimeBetween(seconds * 1000, 0)).toBe(text));

it.each([
  ['2026-03-05 12:00:00 AM', '2026-03-05 00:00:00', '12:00:00 AM'],
  ['2026-03-05 12:05:09 pm', '2026-03-05 12:05:09', '12:05:09 PM'],
  ['2026-03-05 9:05:03 PM', '2026-03-05 21:05:03', '9:05:03 PM'],
  ['2026-03-05T09:05', '2026-03-05 09:05:00', '9:05:00 AM'],
  ['05-03-2026 9:05:03 PM', '2026-03-05 21:05:03', '9:05:03 PM'],
  ['5/3/2026', '2026-03-05 00:00:00', '12:00:00 AM'],
  ['Mar 5, 2026 9:05:03 PM', '2026-03-05 21:05:03', '9:05:03 PM'],
  ['05-Mar-2026', '2026-03-05 00:00:00', '12:00:00 AM'],
  ['2026-03-05T00:00:00.000+0000', '2026-03-05 05:30:00', '5:30:00 AM'],
])('parses the date and time %s', (text, dateTime, amPmTime) => {
  expect(formatDateTime(parseDateTime(text))).toBe(dateTime);
  expect(formatAmPmTime(parseDateTime(text))).toBe(amPmTime);
});

it.each([
  ['2026-12-20 09:05:00 PM', '2026-12-20 21:05:00'],
  ['2026-12-20 12:05 a.m.', '2026-12-20 00:05:00'],
  ['2026-12-20 9:05:00.0', '2026-12-20 09:05:00'],
  ['20/12/2026 9:5:3', '2026-12-20 09:05:03'],
  ['2026-12-20 09:05:00.0', '2026-12-20 09:05:00'],
  ['2026-03-04T18:30:00.000+0000', '2026-03-05 00:00:00'],
  ['2026-03-04T18:30:00Z', '2026-03-05 00:00:00'],
  ['2026-03-04 18:30:00 UTC', '2026-03-05 00:00:00'],
  ['2026-03-04 18:30:00.123+00', '2026-03-05 00:00:00'],
  ['2026-03-05T01:00:00-05:30', '2026-03-05 12:00:00'],
  [1_772_649_000_000, '2026-03-05 00:00:00'],
  ['25-Mar-2026', '2026-03-25'],
  ['25 March 2026 9:05', '2026-03-25 09:05:00'],
  ['Mar 25, 2026 9:05:03 AM', '2026-03-25 09:05:03'],
  ['Mar 25, 2026, 9:05:03\u202fPM', '2026-03-25 21:05:03'],
  ['Sept 5, 2026', '2026-09-05'],
  ['Gate 12, 2026', 'Gate 12, 2026'],
  ['Market 12, 2026', 'Market 12, 2026'],
  ['2026-13-45T10:00:00Z', '2026-13-45T10:00:00Z'],
  ['2026-03-05T45:00:00Z', '2026-03-05T45:00:00Z'],
  [4711, '4711'],
  [null, ''],
])('%j becomes the sortable date "%s"', (value, sortableDate) => expect(toSortableDate(value)).toBe(sortableDate));

it.each([
  ['31-05-2031 00:00:00', '2031-05-31'],
  ['2026-03-04T18:30:00.000+0000', '2026-03-05'],
  ['Mar 25, 2026 9:05:03 PM', '2026-03-25'],
  [1_937_952_000_000, '2031-05-31'],
  ['1937952000000', '2031-05-31'],
  [null, ''],
])('a date field shows the date %j as "%s"', (date, fieldValue) => expect(toDateFieldValue(date)).toBe(fieldValue));

const initialTimeZone = process.env['TZ'];
afterEach(() => void (process.env['TZ'] = initialTimeZone));

it.each([
  'Asia/Kolkata',
  'Asia/Dubai',
  'Asia/Riyadh',
  'Europe/London',
  'America/New_York',
  'America/Los_Angeles',
  'Pacific/Auckland',
])("for users in %s, a server's midnight in another time zone is the intended day", timeZone => {
  process.env['TZ'] = timeZone;
  // Each pair has a date in winter and one in summer, because some countries have daylight saving time.
  const dates = [
    ['2026-01-05T00:00:00Z', '2026-07-05T00:00:00Z'],
    ['2026-01-04T18:30:00.000+0000', '2026-07-04T18:30:00.000+0000'],
    ['2026-01-05T00:00:00+03:00', '2026-07-05T00:00:00+03:00'],
    ['2026-01-05T18:00:00+05:30', '2026-07-05T21:00:00-05:00'],
    ['2026-01-05T00:00:00Z', '2026-07-04T23:00:00Z'],
    ['2026-01-05T05:00:00Z', '2026-07-05T04:00:00Z'],
    [parseDay('2026-01-05').getTime(), parseDay('2026-07-05').getTime()],
  ];
  for (const [winter, summer] of dates)
    expect([toDateFieldValue(winter), toDateFieldValue(summer)]).toEqual(['2026-01-05', '2026-07-05']);
});

it.each([
  ['Asia/Kolkata', '2026-03-05'],
  ['Pacific/Auckland', '2026-03-06'],
])("other times are converted to the user's local day in %s", (timeZone, day) => {
  process.env['TZ'] = timeZone;
  expect(toDateFieldValue('2026-03-05T15:05:03.000+0000')).toBe(day);
});

it.each([
  ['06:50 AM', '06:50'],
  ['6:50:10 pm', '18:50'],
  ['12:05 AM', '00:05'],
  ['before noon', ''],
])('a time field shows the time "%s" as "%s"', (time, fieldValue) => expect(toTimeFieldValue(time)).toBe(fieldValue));

it.each([
  ['2026-12-28 10:05:00', '10:05'],
  ['28-12-2026 10:05:00', '10:05'],
  ['2026-12-29 00:40:00', '00:40'],
  ['2080-01-06 00:00:00', 'Jan 6'],
  ['2026-12-28', 'Dec 28'],
  ['27-12-2026T10:05', 'Dec 27'],
  ['2025-12-28 10:05:00', 'Dec 2025'],
  ['Dec 28, 2026 10:05:00 PM', '22:05'],
  [1_798_432_500_000, '10:05'],
  ['before noon', 'before noon'],
  [null, ''],
])('on 28 December, the date %j is shown as "%s"', (date, text) =>
  expect(formatTimeOrDate(date, '2026-12-28')).toBe(text),
);
