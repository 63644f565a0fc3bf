import { toSortableDate } from '@app/services/dates';

/**
 * The day and the minute of "yyyy-MM-dd HH:mm:ss", for the fields of a form. Of what is not known, some servers write
 * nothing but the blank between the two.
 */
export function splitMoment(text?: string | null) {
  const moment = toSortableDate(text).trim();
  return [moment.slice(0, 10), moment.slice(11, 16)];
}
