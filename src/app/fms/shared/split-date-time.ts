import { toSortableDate } from '@app/services/dates';

/**
 * Splits a timestamp such as "2026-03-25 18:30:00" into the values for a date field and a time field: "2026-03-25" and
 * "18:30". Both are empty if the date is missing, in which case some servers send a single space.
 */
export function splitDateTime(text?: string | null): [date: string, time: string] {
  const dateTime = toSortableDate(text).trim();
  return [dateTime.slice(0, 10), dateTime.slice(11, 16)];
}
