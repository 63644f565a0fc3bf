const two = (n: number) => String(n).padStart(2, '0');

/** Local date, as all servers write it. */
export const dateStamp = (time: Date) => [time.getFullYear(), two(time.getMonth() + 1), two(time.getDate())].join('-');

export const clock = (time: Date) => [time.getHours(), time.getMinutes(), time.getSeconds()].map(two).join(':');

export const stamp = (time: Date) => `${dateStamp(time)} ${clock(time)}`;

/** Days, hours, minutes and seconds. */
export function duration(milliseconds: number) {
  const seconds = Math.round(milliseconds / 1000);
  const [hours, minutes] = [Math.floor(seconds / 3600) % 24, Math.floor(seconds / 60) % 60];
  return [Math.floor(seconds / 86_400), two(hours), two(minutes), two(seconds % 60)].join(':');
}

/** Hours and minutes, of any number of days. */
export const hours = (milliseconds: number) =>
  [Math.floor(milliseconds / 3_600_000), Math.floor(milliseconds / 60_000) % 60].map(two).join(':');

/** So many days from today; the past is negative. */
export const daysFromNow = (days: number) => new Date(Date.now() + days * 86_400_000);

export const daysAgo = (days: number) => dateStamp(daysFromNow(-days));
export const today = () => daysAgo(0);

/** That of 29 February is 1 March. */
export function yearAfter(day: string) {
  const [year, month, date] = day.slice(0, 10).split('-').map(Number);
  return dateStamp(new Date(year + 1, month - 1, date));
}

/** The dates from one to another, both included. */
export function daysBetween(from: string, to: string) {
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
export const midnight = (day: string) => new Date(`${day}T00:00`).getTime();
