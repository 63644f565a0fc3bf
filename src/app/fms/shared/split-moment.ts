import { toSortableDate } from '@app/services/dates';

/**
 * Splits "yyyy-MM-dd HH:mm:ss" into "yyyy-MM-dd" and "HH:mm" for the fields of a form. Both are empty if the date is
 * missing. Some servers send a single space then.
 */
export function splitMoment(text?: string | null) {
  const moment = toSortableDate(text).trim();
  return [moment.slice(0, 10), moment.slice(11, 16)];
}
