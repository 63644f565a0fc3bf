/** Milliseconds */
const dayLength = 86_400_000;

const padToTwoDigits = (number: number) => String(number).padStart(2, '0');

/** Formats the local date, e.g. "2026-03-18". */
export const formatDate = (time: Date) =>
  [time.getFullYear(), padToTwoDigits(time.getMonth() + 1), padToTwoDigits(time.getDate())].join('-');

/** Formats the local time, e.g. "09:05:00". */
export const formatTime = (time: Date) =>
  [time.getHours(), time.getMinutes(), time.getSeconds()].map(padToTwoDigits).join(':');

/** Formats the local date and time, e.g. "2026-03-18 09:05:00". */
export const formatDateTime = (time: Date) => `${formatDate(time)} ${formatTime(time)}`;

/** Formats a duration as days, hours, minutes and seconds, e.g. "1:09:05:00". */
export function formatDuration(milliseconds: number) {
  const seconds = Math.round(milliseconds / 1000);
  const days = Math.floor(seconds / 86_400);
  const hours = Math.floor(seconds / 3600) % 24;
  const minutes = Math.floor(seconds / 60) % 60;
  return [days, padToTwoDigits(hours), padToTwoDigits(minutes), padToTwoDigits(seconds % 60)].join(':');
}

/** Formats a duration as hours and minutes. Durations of more than a day just have more hours, e.g. "33:05". */
export const formatHoursAndMinutes = (milliseconds: number) =>
  [Math.floor(milliseconds / 3_600_000), Math.floor(milliseconds / 60_000) % 60].map(padToTwoDigits).join(':');

export const daysFromNow = (days: number) => new Date(Date.now() + days * dayLength);

export const dateDaysAgo = (days: number) => formatDate(daysFromNow(-days));
export const today = () => dateDaysAgo(0);

/** Returns the date one year later, without the time. 29 February becomes 1 March. */
export function addYear(dateOrDateTime: string) {
  const [year, month, day] = dateOrDateTime.slice(0, 10).split('-').map(Number);
  return formatDate(new Date(year + 1, month - 1, day));
}

/** Returns all dates from the first to the last, inclusive. */
export function listDates(firstDate: string, lastDate: string) {
  // Calculate in UTC, where all days have the same length.
  const start = Date.parse(firstDate);
  const dateCount = (Date.parse(lastDate) - start) / dayLength + 1;
  return Array.from({ length: dateCount }, (_, i) => new Date(start + i * dayLength).toISOString().slice(0, 10));
}

/**
 * Returns local midnight at the start of the day that contains `time`. Use `dayOffset` to get another day, e.g. -1 for
 * the day before.
 */
export function startOfDay(time: number, dayOffset = 0) {
  const date = new Date(time);
  return new Date(date.getFullYear(), date.getMonth(), date.getDate() + dayOffset).getTime();
}

/** Returns local midnight at the end of the day that contains `time`. */
export const startOfNextDay = (time: number) => startOfDay(time, 1);

/** Returns local midnight at the start of a date. */
export const startOfDate = (date: string) => new Date(`${date}T00:00`).getTime();
