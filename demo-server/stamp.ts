const two = (n: number) => String(n).padStart(2, '0');

/** Local date, as all servers write it. */
export const formatDate = (time: Date) => [time.getFullYear(), two(time.getMonth() + 1), two(time.getDate())].join('-');

export const formatTime = (time: Date) => [time.getHours(), time.getMinutes(), time.getSeconds()].map(two).join(':');

export const formatDateTime = (time: Date) => `${formatDate(time)} ${formatTime(time)}`;

/** Days, hours, minutes and seconds. */
export function formatDuration(milliseconds: number) {
  const seconds = Math.round(milliseconds / 1000);
  const [hours, minutes] = [Math.floor(seconds / 3600) % 24, Math.floor(seconds / 60) % 60];
  return [Math.floor(seconds / 86_400), two(hours), two(minutes), two(seconds % 60)].join(':');
}

/** Hours and minutes, of any number of days. */
export const formatHours = (milliseconds: number) =>
  [Math.floor(milliseconds / 3_600_000), Math.floor(milliseconds / 60_000) % 60].map(two).join(':');

/** So many days from today; the past is negative. */
export const daysFromNow = (days: number) => new Date(Date.now() + days * 86_400_000);

export const dateDaysAgo = (days: number) => formatDate(daysFromNow(-days));
export const today = () => dateDaysAgo(0);

/** A year after 29 February is 1 March. */
export function addYear(written: string) {
  const [year, month, day] = written.slice(0, 10).split('-').map(Number);
  return formatDate(new Date(year + 1, month - 1, day));
}

/** The dates from one to another, both included. */
export function listDates(from: string, to: string) {
  const count = (Date.parse(to) - Date.parse(from)) / 86_400_000 + 1;
  return Array.from({ length: count }, (_, i) =>
    new Date(Date.parse(from) + i * 86_400_000).toISOString().slice(0, 10),
  );
}

/** Midnight here, as `Date` counts, of the day that a time lies in or of one after it. */
export function startOfDay(time: number, daysLater = 0) {
  const date = new Date(time);
  return new Date(date.getFullYear(), date.getMonth(), date.getDate() + daysLater).getTime();
}

/** The same of a date as the servers write it. */
export const startOfDate = (day: string) => new Date(`${day}T00:00`).getTime();
