const two = (n: number) => String(n).padStart(2, '0');

/** Local date, as all servers write it. */
export const dateStamp = (time: Date) => [time.getFullYear(), two(time.getMonth() + 1), two(time.getDate())].join('-');

export const stamp = (time: Date) =>
  `${dateStamp(time)} ${[time.getHours(), time.getMinutes(), time.getSeconds()].map(two).join(':')}`;

/** So many days from today; the past is negative. */
export const daysFromNow = (days: number) => new Date(Date.now() + days * 86_400_000);

/** The dates from one to another, both included. */
export function daysBetween(from: string, to: string) {
  const count = (Date.parse(to) - Date.parse(from)) / 86_400_000 + 1;
  return Array.from({ length: count }, (_, i) =>
    new Date(Date.parse(from) + i * 86_400_000).toISOString().slice(0, 10),
  );
}
