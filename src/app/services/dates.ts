const two = (part: number | string) => String(part).padStart(2, '0');

/** A local calendar date as the servers write it, "yyyy-MM-dd"; today unless another is given. */
export const dayText = (date = new Date()) =>
  `${date.getFullYear()}-${two(date.getMonth() + 1)}-${two(date.getDate())}`;

/** Alerts and the fleet's charts go by the UTC date. */
export const utcDayText = (date: Date) => date.toISOString().slice(0, 10);

/** Servers write dates with the year first or last, or leave them out. */
export const yearFirst = (text?: string | number | null) =>
  String(text ?? '').replace(
    /^(\d\d?)[-/.](\d\d?)[-/.](\d{4})/,
    (_, day, month, year) => `${year}-${two(month)}-${two(day)}`,
  );

/** What is no date stays as it is. */
export const withoutTime = (text: string) => text.replace(/^(\d+[-/.]\d+[-/.]\d+)[ T].*/, '$1');

/** The day of a moment, as date fields take it. */
export const fieldDay = (text?: string | number | null) => yearFirst(withoutTime(String(text ?? '')));

/** A time like "6:50 PM", as time fields take it; nothing for what is none. */
export const fieldTime = (text: string) =>
  /^\d\d?:\d\d/.test(text) ? clockText(momentFrom(`2000-01-01 ${text}`)).slice(0, 5) : '';

/** The local midnight of a day that a server or a date field has written. */
export const dayFrom = (text?: string | null) => addDays(momentFrom(text), 0);

export const addDays = (date: Date, days: number) =>
  new Date(date.getFullYear(), date.getMonth(), date.getDate() + days);

/** The first and the last day of the month that a date lies in. */
export const monthOf = (date: Date) => ({
  from: new Date(date.getFullYear(), date.getMonth(), 1),
  to: new Date(date.getFullYear(), date.getMonth() + 1, 0),
});

/** How long a warranty or a validity runs that begins on a day: up to the day before, so many years later. */
export const yearLessADay = (date: Date, years = 1) =>
  new Date(date.getFullYear() + years, date.getMonth(), date.getDate() - 1);

/** A duration "days:hours:minutes:seconds" in words. */
export function durationWords(duration?: string | null) {
  const named = (duration || '0')
    .split(':')
    .map((part, i) => (['0', '00'].includes(part) ? '' : `${part} ${'dhms'[i]} `));
  return named.join('') || '--';
}

/** The same duration as a number, to sort by. */
export const durationSeconds = (duration?: string | null) =>
  (duration || '0').split(':').reduce((sum, part, i) => sum + Number(part) * [86_400, 3600, 60, 1][i], 0);

/** The same duration in hours, for the shares of a chart. */
export function durationHours(duration?: string | null) {
  const [days, hours = 0, minutes = 0] = (duration || '0').split(':').map(Number);
  return days * 24 + hours + minutes / 60;
}

/** The time between two moments as "hours:minutes:seconds"; nothing where one is not known. */
export function timeBetween(later: string | number | Date, earlier: string | number | Date) {
  const seconds = Math.trunc((+new Date(later) - +new Date(earlier)) / 1000);
  if (Number.isNaN(seconds)) return '';
  return [seconds / 3600, (seconds / 60) % 60, seconds % 60].map(part => two(Math.trunc(part))).join(':');
}

/** The moment of a text like "2026-03-05 09:05:03" or "05-03-2026 9:05:03 PM", which not every browser reads. */
export function momentFrom(text?: string | number | null) {
  const written = yearFirst(text);
  const numbers = (/^\d{4}\D/.test(written) && written.match(/\d+/g)) || [];
  const [year, month, day, hours = 0, minutes = 0, seconds = 0] = numbers.map(Number);
  const half = /[ap]m/i.exec(written)?.[0].toLowerCase();
  return new Date(year, month - 1, day, half ? (hours % 12) + (half === 'pm' ? 12 : 0) : hours, minutes, seconds);
}

export const clockText = (date: Date) => [date.getHours(), date.getMinutes(), date.getSeconds()].map(two).join(':');

/** "yyyy-MM-dd HH:mm:ss" */
export const momentText = (date: Date) => `${dayText(date)} ${clockText(date)}`;

/** "h:mm:ss AM", as the track's servers read times. */
export const halfDayText = (date: Date) =>
  `${date.getHours() % 12 || 12}${clockText(date).slice(2)} ${date.getHours() < 12 ? 'AM' : 'PM'}`;

/** Of today only the time, of other days only the date. */
export function shortTime(stamp: string | null | undefined, today: string) {
  const moment = momentFrom(stamp);
  if (!stamp || Number.isNaN(moment.getTime())) return stamp ?? '';
  if (dayText(moment) === today && stamp.includes(':')) return clockText(moment).slice(0, 5);
  return moment.toLocaleDateString('en', { day: 'numeric', month: 'short' });
}
