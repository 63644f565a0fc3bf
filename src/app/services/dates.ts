const two = (part: number) => String(part).padStart(2, '0');

/** A local calendar date as the servers write it, "yyyy-MM-dd". */
export const dayText = (date: Date) => `${date.getFullYear()}-${two(date.getMonth() + 1)}-${two(date.getDate())}`;

/** Alerts and the fleet's charts go by the UTC date. */
export const utcDayText = (date: Date) => date.toISOString().slice(0, 10);
