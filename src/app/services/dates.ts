const two = (part: number | string) => String(part).padStart(2, '0');

/** A local calendar date as the servers write it, "yyyy-MM-dd"; today unless another is given. */
export const isoDate = (date = new Date()) =>
  `${date.getFullYear()}-${two(date.getMonth() + 1)}-${two(date.getDate())}`;

/** Spreadsheets store a date as the number of its day, counted from the end of 1899. */
export const isoDateFromSerial = (number: number | string) =>
  isoDate(new Date(1899, 11, 30 + Math.floor(Number(number))));

/** Alerts and the fleet's charts go by the UTC date. */
export const isoDateUtc = (date: Date) => date.toISOString().slice(0, 10);

type Written = string | number | null;

const halfHour = 1_800_000;

const monthNames = 'january february march april may june july august september october november december'.split(' ');

/** "2026-03-25", "25/3/2026", "25-Mar-2026" and "Mar 25, 2026" */
const dayForms = [
  /^(?<year>\d{4})[-/.](?<month>\d\d?)[-/.](?<day>\d\d?)(?!\d)/,
  /^(?<day>\d\d?)[-/.](?<month>\d\d?)[-/.](?<year>\d{4})(?!\d)/,
  /^(?<day>\d\d?)[-/. ](?<month>[a-z]{3,9})[-/., ]+(?<year>\d{4})(?!\d)/i,
  /^(?<month>[a-z]{3,9})\.? (?<day>\d\d?),? (?<year>\d{4})(?!\d)/i,
];

/** "T18:30:00.000+0000", " 9:5:3" and " 9:05:03 PM". Newer Java writes a narrow blank of its own before "PM". */
const timeForm =
  /^[T, ]+(?<hours>\d\d?):(?<minutes>\d\d?)(:(?<seconds>\d\d?))?(\.\d+)?\s?((?<half>[ap])\.?m)? ?(?<zone>Z|UTC|GMT|(?<ahead>[+-]\d\d)(:?(?<rest>\d\d))?)?/i;

/** Some servers write a moment so, and forms hold it as a text. Other numbers are none. */
export const isTimestamp = (written: unknown) => /^\d{12,13}$/.test(String(written));
const isSorted = /^\d{4}-\d\d-\d\d( \d\d:\d\d:\d\d(\.\d+)?)?$/;

const textOf = (written?: Written) =>
  isTimestamp(written) ? new Date(Number(written)).toISOString() : String(written ?? '');

interface DateParts {
  /** The day alone, as it came. */
  asWritten: string;
  day: string;
  clock?: string;
  zone?: string;
}

/** Nothing where a text is no date. */
function partsOf(text: string): DateParts | undefined {
  const found = dayForms.find(form => form.test(text))?.exec(text);
  if (!found) return undefined;
  const { year, month, day } = found.groups!;
  const number = Number(month) || monthNames.findIndex(name => name.startsWith(month.toLowerCase())) + 1;
  if (number < 1 || number > 12 || Number(day) > 31) return undefined;
  const date = { asWritten: found[0], day: `${year}-${two(number)}-${two(day)}` };
  const time = timeForm.exec(text.slice(found[0].length))?.groups;
  if (!time) return date;
  const { hours, minutes, seconds = '0', half, zone, ahead = '+00', rest = '00' } = time;
  const hour = half ? (Number(hours) % 12) + (/p/i.test(half) ? 12 : 0) : hours;
  // iPhones read a time zone only with a colon.
  return { ...date, clock: [hour, minutes, seconds].map(two).join(':'), zone: zone && `${ahead}:${rest}` };
}

/**
 * A day or a moment, however its server writes it, as "yyyy-MM-dd" or "yyyy-MM-dd HH:mm:ss" in local time. What is no date
 * stays as it came. Lists of 200,000 rows are sorted by it, so the usual form is told first.
 */
export function toSortableDate(written?: Written) {
  const text = textOf(written);
  if (isSorted.test(text)) return text.slice(0, 19);
  const parts = partsOf(text);
  if (!parts) return text;
  const { day, clock, zone } = parts;
  if (!zone) return clock ? `${day} ${clock}` : day;
  const moment = zonedMoment(parts);
  return Number.isNaN(moment.getTime()) ? text : formatDateTime(moment);
}

const zonedMoment = ({ day, clock, zone }: DateParts) => new Date(`${day}T${clock}${zone}`);

/**
 * The day of a moment, as date fields take it. With another time zone than UTC it is the one that is written. In UTC,
 * servers write a day as midnight in their own time zone. Midnights lie on a half hour, as hardly anything else does, and
 * the nearest midnight in UTC is that of the same day. In New Zealand's summer it is not, but midnight here needs no such
 * help.
 */
export function toDateFieldValue(written?: Written) {
  const text = textOf(written);
  const parts = partsOf(text);
  if (parts?.zone && !/^.00:00$/.test(parts.zone)) return parts.day;
  const here = toSortableDate(text);
  if (parts?.zone && !here.endsWith(' 00:00:00')) {
    const moment = zonedMoment(parts).getTime();
    if (moment % halfHour === 0) return isoDateUtc(new Date(moment + 24 * halfHour));
  }
  return here.replace(/^(\d{4}-\d\d-\d\d) .*/, '$1');
}

/** A day as its server writes it. With a time zone it may be another one here. */
export function formatDay(written: Written) {
  const text = textOf(written);
  const parts = partsOf(text);
  if (!parts?.clock) return text;
  return parts.zone ? toDateFieldValue(text) : parts.asWritten;
}

/** A time like "6:50 PM", as time fields take it; nothing for what is none. */
export const toTimeFieldValue = (text: string) => toSortableDate(`2000-01-01 ${text}`).slice(11, 16);

/** The local midnight of a day that a server or a date field has written. */
export const parseDay = (written?: Written) => parseDateTime(toDateFieldValue(written));

export const addDays = (date: Date, days: number) =>
  new Date(date.getFullYear(), date.getMonth(), date.getDate() + days);

/** The first and the last day of the month that a date lies in. */
export const monthRange = (date: Date) => ({
  from: new Date(date.getFullYear(), date.getMonth(), 1),
  to: new Date(date.getFullYear(), date.getMonth() + 1, 0),
});

/** How long a warranty or a validity runs that begins on a day: up to the day before, so many years later. */
export const lastDayOfTerm = (date: Date, years = 1) =>
  new Date(date.getFullYear() + years, date.getMonth(), date.getDate() - 1);

/** A duration "days:hours:minutes:seconds" in words. */
export function formatDuration(duration?: string | null) {
  const named = (duration || '0')
    .split(':')
    .map((part, i) => (['0', '00'].includes(part) ? '' : `${part} ${'dhms'[i]} `));
  return named.join('') || '--';
}

/** The same duration as a number, to sort by. */
export const durationInSeconds = (duration?: string | null) =>
  (duration || '0').split(':').reduce((sum, part, i) => sum + Number(part) * [86_400, 3600, 60, 1][i], 0);

/** The same duration in hours, for the shares of a chart. */
export function durationInHours(duration?: string | null) {
  const [days, hours = 0, minutes = 0] = (duration || '0').split(':').map(Number);
  return days * 24 + hours + minutes / 60;
}

/** The time between two moments as "hours:minutes:seconds"; nothing where one is not known. */
export function formatTimeBetween(later: string | number | Date, earlier: string | number | Date) {
  const seconds = Math.trunc((+new Date(later) - +new Date(earlier)) / 1000);
  if (Number.isNaN(seconds)) return '';
  return [seconds / 3600, (seconds / 60) % 60, seconds % 60].map(part => two(Math.trunc(part))).join(':');
}

/** The moment that a server or a field has written. */
export function parseDateTime(written?: Written) {
  const text = toSortableDate(written);
  const numbers = (/^\d{4}-\d\d-\d\d/.test(text) && text.match(/\d+/g)) || [];
  const [year, month, day, hours = 0, minutes = 0, seconds = 0] = numbers.map(Number);
  return new Date(year, month - 1, day, hours, minutes, seconds);
}

export const formatTime = (date: Date) => [date.getHours(), date.getMinutes(), date.getSeconds()].map(two).join(':');

/** "yyyy-MM-dd HH:mm:ss" */
export const formatDateTime = (date: Date) => `${isoDate(date)} ${formatTime(date)}`;

/** "h:mm:ss AM", as the track's servers read times. */
export const formatAmPmTime = (date: Date) =>
  `${date.getHours() % 12 || 12}${formatTime(date).slice(2)} ${date.getHours() < 12 ? 'AM' : 'PM'}`;

/**
 * The time of a moment that lies on today. On a slow computer, or west of the servers, what a vehicle has just reported may
 * bear a later day. Some devices have lost their clocks, and report another year.
 */
export function findTimeToday(text: string, today: string) {
  const [, day, time] = /^(\d{4}-\d\d-\d\d) (.+)/.exec(text) ?? [];
  return day >= today && parseDateTime(day) <= addDays(parseDateTime(today), 2) ? time : undefined;
}

/** Of today only the time, of other days only the date. */
export function formatTimeOrDate(written: Written | undefined, today: string) {
  const text = toSortableDate(written);
  const time = findTimeToday(text, today);
  if (time) return time.slice(0, 5);
  const day = parseDateTime(text);
  return Number.isNaN(day.getTime()) ? text : day.toLocaleDateString('en', { day: 'numeric', month: 'short' });
}
