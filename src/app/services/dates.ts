const padToTwoDigits = (part: number | string) => String(part).padStart(2, '0');

/** Formats a date as "yyyy-MM-dd" in local time. This is the servers' usual date format. */
export const toIsoDate = (date = new Date()) =>
  `${date.getFullYear()}-${padToTwoDigits(date.getMonth() + 1)}-${padToTwoDigits(date.getDate())}`;

/** Converts a spreadsheet's serial date (days since 30 December 1899) to "yyyy-MM-dd". */
export const serialToIsoDate = (number: number | string) =>
  toIsoDate(new Date(1899, 11, 30 + Math.floor(Number(number))));

/** Formats a date as "yyyy-MM-dd" in UTC. Some requests need UTC dates, such as those for alerts and fleet charts. */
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

/**
 * Whether a value is a timestamp in milliseconds, either as a number or a string. Shorter numbers don't count as dates.
 */
export const isTimestamp = (value: unknown) => /^\d{12,13}$/.test(String(value));
const sortablePattern = /^\d{4}-\d\d-\d\d( \d\d:\d\d:\d\d(\.\d+)?)?$/;

/** Converts timestamps to ISO strings. Returns other text unchanged, and an empty string for missing values. */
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
  // iPhones can't parse a time zone without a colon.
  return { ...dateParts, time, zone: zone ? `${zoneHours}:${zoneMinutes}` : undefined };
}

/** Returns the month's number (1 to 12) for a name or abbreviation such as "Mar", or 0 for any other word. */
const findMonthNumber = (word: string) => monthNames.findIndex(name => name.startsWith(word.toLowerCase())) + 1;

/** Converts an hour to the 24-hour clock. `amOrPm` is "a" or "p". Without it, the hour is already in that format. */
function to24Hours(hours: string, amOrPm?: string) {
  if (!amOrPm) return hours;
  const hoursSinceNoonOrMidnight = Number(hours) % 12;
  return amOrPm.toLowerCase() === 'p' ? hoursSinceNoonOrMidnight + 12 : hoursSinceNoonOrMidnight;
}

/**
 * Converts a date in any known format to "yyyy-MM-dd" or "yyyy-MM-dd HH:mm:ss". Timestamps and dates with a time zone
 * are converted to local time. Returns other text unchanged.
 *
 * We check for the sortable format first, because this function is used to sort lists with 200,000 rows.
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
 * Converts a date to "yyyy-MM-dd", the format that date fields need.
 *
 * Servers in other time zones send a day as midnight in their own time zone, converted to UTC. In India, for example,
 * 25 March becomes "2026-03-24T18:30Z". If a UTC time is on the hour or half hour, we therefore assume that it's such a
 * midnight, and round it to the nearest midnight in UTC to get the intended day. We don't round if it's midnight in the
 * user's own time zone, because the result would be wrong in time zones more than 12 hours ahead of UTC.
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

/** Rounds a timestamp to the nearest midnight in UTC, and returns the day that starts then. */
const roundToUtcDay = (timestamp: number) => toIsoDateUtc(new Date(timestamp + halfDay));

/**
 * Strips the time from a date but keeps the date's format. Only timestamps and dates with a time zone are converted to
 * "yyyy-MM-dd".
 */
export function formatDay(value: DateValue) {
  const text = toDateText(value);
  const parts = parseDateParts(text);
  if (!parts?.time) return text;
  return parts.zone ? toDateFieldValue(text) : parts.originalDay;
}

/**
 * Converts a time such as "6:50 PM" to "18:50", the format that time fields need. Returns an empty string if the text
 * isn't a time.
 */
export const toTimeFieldValue = (text: string) => toSortableDate(`2000-01-01 ${text}`).slice(11, 16);

/** Parses a date in any known format and drops the time. The result is midnight in local time. */
export const parseDay = (value?: DateValue) => parseDateTime(toDateFieldValue(value));

export const addDays = (date: Date, days: number) =>
  new Date(date.getFullYear(), date.getMonth(), date.getDate() + days);

/** Returns the first and last day of the month that contains `date`. */
export const getMonthRange = (date: Date) => ({
  from: new Date(date.getFullYear(), date.getMonth(), 1),
  to: new Date(date.getFullYear(), date.getMonth() + 1, 0),
});

/**
 * Returns the last day of a warranty or other term that starts on `date`. A year that starts on 25 March ends on 24
 * March.
 */
export const getLastDayOfTerm = (date: Date, years = 1) =>
  new Date(date.getFullYear() + years, date.getMonth(), date.getDate() - 1);

/**
 * Formats a "days:hours:minutes:seconds" duration as "1 d 2 h 3 m 4 s ". Leaves out units that are zero, and returns
 * "--" if they all are.
 */
export function formatDuration(duration?: string | null) {
  const units = ['d', 'h', 'm', 's'];
  const partsWithUnit = (duration || '0')
    .split(':')
    .map((part, i) => (['0', '00'].includes(part) ? '' : `${part} ${units[i]} `));
  return partsWithUnit.join('') || '--';
}

/** Converts a "days:hours:minutes:seconds" duration to seconds, e.g. for sorting. */
export function toSeconds(duration?: string | null) {
  const secondsPerUnit = [86_400, 3600, 60, 1];
  return (duration || '0').split(':').reduce((sum, part, i) => sum + Number(part) * secondsPerUnit[i], 0);
}

/** Converts a "days:hours:minutes:seconds" duration to hours, e.g. for charts. Ignores the seconds. */
export function toHours(duration?: string | null) {
  const [days, hours = 0, minutes = 0] = (duration || '0').split(':').map(Number);
  return days * 24 + hours + minutes / 60;
}

/** Formats the time between two dates as "hours:minutes:seconds". Returns an empty string if either date is invalid. */
export function formatTimeBetween(later: string | number | Date, earlier: string | number | Date) {
  const totalSeconds = Math.trunc((new Date(later).getTime() - new Date(earlier).getTime()) / 1000);
  if (Number.isNaN(totalSeconds)) return '';
  const [hours, minutes, seconds] = [totalSeconds / 3600, (totalSeconds / 60) % 60, totalSeconds % 60];
  return [hours, minutes, seconds].map(part => padToTwoDigits(Math.trunc(part))).join(':');
}

/** Parses a date in any known format. Returns an invalid `Date` for any other text. */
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

/** Formats a time as "h:mm:ss AM" or "h:mm:ss PM", the format that servers expect in some track requests. */
export function formatAmPmTime(date: Date) {
  const hours = date.getHours() % 12 || 12;
  const [, minutes, seconds] = formatTime(date).split(':');
  return `${hours}:${minutes}:${seconds} ${date.getHours() < 12 ? 'AM' : 'PM'}`;
}

/**
 * Returns the time part of a "yyyy-MM-dd HH:mm:ss" date if the date is today, otherwise `undefined`.
 *
 * The next two days count as today too, because a vehicle's date can be ahead if the user's clock is slow or the server
 * is in a time zone further east. Anything later comes from a device with a wrong clock.
 */
export function findTimeToday(text: string, today: string) {
  const [, day, time] = /^(\d{4}-\d\d-\d\d) (.+)/.exec(text) ?? [];
  const lastPossibleDay = addDays(parseDateTime(today), 2);
  return day >= today && parseDateTime(day) <= lastPossibleDay ? time : undefined;
}

/**
 * Formats a date as a time ("10:05") if it's today, as a month ("Dec 2025") if it's almost a year ago or more, and
 * otherwise as a day ("Dec 28"). Returns other text unchanged.
 */
export function formatTimeOrDate(value: DateValue | undefined, today: string) {
  const text = toSortableDate(value);
  const time = findTimeToday(text, today);
  if (time) return time.slice(0, 'HH:mm'.length);
  const day = parseDateTime(text);
  if (Number.isNaN(day.getTime())) return text;
  const isLongAgo = day < addDays(parseDateTime(today), -330);
  return day.toLocaleDateString('en', { month: 'short', ...(isLongAgo ? { year: 'numeric' } : { day: 'numeric' }) });
}
