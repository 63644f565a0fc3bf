const padToTwoDigits = (part: number | string) => String(part).padStart(2, '0');

/** Formats the local date as "yyyy-MM-dd", the servers' usual format. */
export const toIsoDate = (date = new Date()) =>
  `${date.getFullYear()}-${padToTwoDigits(date.getMonth() + 1)}-${padToTwoDigits(date.getDate())}`;

/** Converts a date of a spreadsheet, which is the number of days since 30 December 1899. */
export const serialToIsoDate = (number: number | string) =>
  toIsoDate(new Date(1899, 11, 30 + Math.floor(Number(number))));

/** Formats the date in UTC as "yyyy-MM-dd". The servers use UTC dates for alerts and for the charts of the fleet. */
export const toIsoDateUtc = (date: Date) => date.toISOString().slice(0, 10);

/** A date from a server or a form field: a string in one of many formats, or a timestamp. */
type DateValue = string | number | null;

/** In milliseconds. */
const halfHour = 1_800_000;
const halfDay = 24 * halfHour;

const monthNames = 'january february march april may june july august september october november december'.split(' ');

/** Match "2026-03-25", "25/3/2026", "25-Mar-2026" and "Mar 25, 2026". */
const dayPatterns = [
  /^(?<year>\d{4})[-/.](?<month>\d\d?)[-/.](?<day>\d\d?)(?!\d)/,
  /^(?<day>\d\d?)[-/.](?<month>\d\d?)[-/.](?<year>\d{4})(?!\d)/,
  /^(?<day>\d\d?)[-/. ](?<month>[a-z]{3,9})[-/., ]+(?<year>\d{4})(?!\d)/i,
  /^(?<month>[a-z]{3,9})\.? (?<day>\d\d?),? (?<year>\d{4})(?!\d)/i,
];

/**
 * Matches "T18:30:00.000+0000", " 9:5:3" and " 9:05:03 PM". The `\s` before "PM" also matches the narrow no-break space
 * that newer Java versions write.
 */
const timePattern =
  /^[T, ]+(?<hours>\d\d?):(?<minutes>\d\d?)(:(?<seconds>\d\d?))?(\.\d+)?\s?((?<amOrPm>[ap])\.?m)? ?(?<zone>Z|UTC|GMT|(?<zoneHours>[+-]\d\d)(:?(?<zoneMinutes>\d\d))?)?/i;

/** Whether a value is a timestamp in milliseconds, as a number or a string. Shorter numbers aren't dates. */
export const isTimestamp = (value: unknown) => /^\d{12,13}$/.test(String(value));
const sortablePattern = /^\d{4}-\d\d-\d\d( \d\d:\d\d:\d\d(\.\d+)?)?$/;

/** Converts a timestamp to an ISO string. Other strings are returned unchanged. */
const toDateText = (value?: DateValue) =>
  isTimestamp(value) ? new Date(Number(value)).toISOString() : String(value ?? '');

interface DateParts {
  /** The day without the time, in the original format. */
  originalDay: string;
  /** "yyyy-MM-dd" */
  day: string;
  /** "HH:mm:ss" */
  time?: string;
  /** "+05:30" */
  zone?: string;
}

/** Splits a date in any known format into its parts. Returns `undefined` if the text isn't a date. */
function parseDateParts(text: string): DateParts | undefined {
  const dayMatch = dayPatterns.find(pattern => pattern.test(text))?.exec(text);
  if (!dayMatch) return undefined;
  const [originalDay] = dayMatch;
  const { year, month, day } = dayMatch.groups!;
  const monthNumber = Number(month) || findMonthNumber(month);
  if (monthNumber < 1 || monthNumber > 12 || Number(day) > 31) return undefined;
  const dateParts = { originalDay, day: `${year}-${padToTwoDigits(monthNumber)}-${padToTwoDigits(day)}` };

  const timeMatch = timePattern.exec(text.slice(originalDay.length));
  if (!timeMatch) return dateParts;
  const { hours, minutes, seconds = '0', amOrPm, zone, zoneHours = '+00', zoneMinutes = '00' } = timeMatch.groups!;
  const time = [to24Hours(hours, amOrPm), minutes, seconds].map(padToTwoDigits).join(':');
  // Write the time zone with a colon, because iPhones can't parse it otherwise.
  return { ...dateParts, time, zone: zone ? `${zoneHours}:${zoneMinutes}` : undefined };
}

/** Returns the number of a month by its name or the start of it, or 0 for other words. */
const findMonthNumber = (word: string) => monthNames.findIndex(name => name.startsWith(word.toLowerCase())) + 1;

/** Converts hours to the 24-hour clock. Without `amOrPm` ("a" or "p"), they already use it. */
function to24Hours(hours: string, amOrPm?: string) {
  if (!amOrPm) return hours;
  const hoursSinceNoonOrMidnight = Number(hours) % 12;
  return amOrPm.toLowerCase() === 'p' ? hoursSinceNoonOrMidnight + 12 : hoursSinceNoonOrMidnight;
}

/**
 * Converts a date in any known format to "yyyy-MM-dd" or "yyyy-MM-dd HH:mm:ss" in local time. Returns other texts
 * unchanged. Tests for the sortable format first, because lists of 200,000 rows are sorted with this function.
 */
export function toSortableDate(value?: DateValue) {
  const text = toDateText(value);
  if (sortablePattern.test(text)) return text.slice(0, 'yyyy-MM-dd HH:mm:ss'.length);
  const parts = parseDateParts(text);
  if (!parts) return text;
  const { day, time, zone } = parts;
  if (!zone) return time ? `${day} ${time}` : day;

  const date = parseZonedDate(parts);
  return Number.isNaN(date.getTime()) ? text : formatDateTime(date);
}

const parseZonedDate = ({ day, time, zone }: DateParts) => new Date(`${day}T${time}${zone}`);

/**
 * Returns the day of a date as "yyyy-MM-dd", the format of date fields.
 *
 * Servers in other time zones send a day as their local midnight, converted to UTC: 25 March in India is
 * "2026-03-24T18:30Z". A UTC time on a full or half hour is therefore taken for such a midnight, and rounded to the
 * nearest midnight in UTC, which gives the intended day. Midnight in the user's own time zone is converted directly,
 * because rounding would be wrong in time zones more than 12 hours ahead of UTC.
 */
export function toDateFieldValue(value?: DateValue) {
  const text = toDateText(value);
  const localDate = toSortableDate(text);
  const localDay = localDate.replace(/^(\d{4}-\d\d-\d\d) .*/, '$1');
  const parts = parseDateParts(text);
  if (!parts?.zone) return localDay;

  const isUtc = /^.00:00$/.test(parts.zone);
  if (!isUtc) return parts.day;

  const isLocalMidnight = localDate.endsWith(' 00:00:00');
  if (isLocalMidnight) return localDay;
  const timestamp = parseZonedDate(parts).getTime();
  const isProbablyMidnightInOtherZone = timestamp % halfHour === 0;
  return isProbablyMidnightInOtherZone ? roundToUtcDay(timestamp) : localDay;
}

/** Rounds a time to the nearest midnight in UTC, and returns the day that starts then. */
const roundToUtcDay = (timestamp: number) => toIsoDateUtc(new Date(timestamp + halfDay));

/** Removes the time from a date and keeps the format of the day. Dates with a time zone become "yyyy-MM-dd". */
export function formatDay(value: DateValue) {
  const text = toDateText(value);
  const parts = parseDateParts(text);
  if (!parts?.time) return text;
  return parts.zone ? toDateFieldValue(text) : parts.originalDay;
}

/** Converts a time such as "6:50 PM" to "18:50", the format of time fields. Returns an empty string for other texts. */
export const toTimeFieldValue = (text: string) => toSortableDate(`2000-01-01 ${text}`).slice(11, 16);

/** Parses the day of a date in any known format, as local midnight. */
export const parseDay = (value?: DateValue) => parseDateTime(toDateFieldValue(value));

export const addDays = (date: Date, days: number) =>
  new Date(date.getFullYear(), date.getMonth(), date.getDate() + days);

/** Returns the first and the last day of the month of a date. */
export const getMonthRange = (date: Date) => ({
  from: new Date(date.getFullYear(), date.getMonth(), 1),
  to: new Date(date.getFullYear(), date.getMonth() + 1, 0),
});

/** Returns the last day of a warranty or term that starts on `date`: one year from 25 March ends on 24 March. */
export const getLastDayOfTerm = (date: Date, years = 1) =>
  new Date(date.getFullYear() + years, date.getMonth(), date.getDate() - 1);

/** Formats a duration "days:hours:minutes:seconds" as "1 d 2 h 3 m 4 s ", without the parts that are zero. */
export function formatDuration(duration?: string | null) {
  const units = ['d', 'h', 'm', 's'];
  const partsWithUnit = (duration || '0')
    .split(':')
    .map((part, i) => (['0', '00'].includes(part) ? '' : `${part} ${units[i]} `));
  return partsWithUnit.join('') || '--';
}

/** Converts a duration "days:hours:minutes:seconds" to seconds, for sorting. */
export function toSeconds(duration?: string | null) {
  const secondsPerUnit = [86_400, 3600, 60, 1];
  return (duration || '0').split(':').reduce((sum, part, i) => sum + Number(part) * secondsPerUnit[i], 0);
}

/** Converts a duration "days:hours:minutes:seconds" to hours, for charts. Ignores the seconds. */
export function toHours(duration?: string | null) {
  const [days, hours = 0, minutes = 0] = (duration || '0').split(':').map(Number);
  return days * 24 + hours + minutes / 60;
}

/** Formats the time between two dates as "hours:minutes:seconds". Returns an empty string if one of them is invalid. */
export function formatTimeBetween(later: string | number | Date, earlier: string | number | Date) {
  const totalSeconds = Math.trunc((new Date(later).getTime() - new Date(earlier).getTime()) / 1000);
  if (Number.isNaN(totalSeconds)) return '';
  const [hours, minutes, seconds] = [totalSeconds / 3600, (totalSeconds / 60) % 60, totalSeconds % 60];
  return [hours, minutes, seconds].map(part => padToTwoDigits(Math.trunc(part))).join(':');
}

/** Parses a date in any known format. Returns an invalid date for other texts. */
export function parseDateTime(value?: DateValue) {
  const text = toSortableDate(value);
  if (!/^\d{4}-\d\d-\d\d/.test(text)) return new Date(NaN);
  const [year, month, day, hours = 0, minutes = 0, seconds = 0] = text.match(/\d+/g)!.map(Number);
  return new Date(year, month - 1, day, hours, minutes, seconds);
}

export const formatTime = (date: Date) =>
  [date.getHours(), date.getMinutes(), date.getSeconds()].map(padToTwoDigits).join(':');

/** "yyyy-MM-dd HH:mm:ss" */
export const formatDateTime = (date: Date) => `${toIsoDate(date)} ${formatTime(date)}`;

/** Formats a time as "h:mm:ss AM", which the servers expect in requests for a track. */
export function formatAmPmTime(date: Date) {
  const hours = date.getHours() % 12 || 12;
  const [, minutes, seconds] = formatTime(date).split(':');
  return `${hours}:${minutes}:${seconds} ${date.getHours() < 12 ? 'AM' : 'PM'}`;
}

/**
 * Returns the time of a date if the date is today, otherwise `undefined`. The next two days count as today too: a
 * vehicle may report them if the user's clock is slow or the servers are in a time zone further east. Later dates come
 * from devices whose clock is wrong.
 */
export function findTimeToday(text: string, today: string) {
  const [, day, time] = /^(\d{4}-\d\d-\d\d) (.+)/.exec(text) ?? [];
  const lastPossibleDay = addDays(parseDateTime(today), 2);
  return day >= today && parseDateTime(day) <= lastPossibleDay ? time : undefined;
}

/** Formats a date of today as its time, and other dates as day and month. */
export function formatTimeOrDate(value: DateValue | undefined, today: string) {
  const text = toSortableDate(value);
  const time = findTimeToday(text, today);
  if (time) return time.slice(0, 'HH:mm'.length);
  const day = parseDateTime(text);
  return Number.isNaN(day.getTime()) ? text : day.toLocaleDateString('en', { day: 'numeric', month: 'short' });
}
