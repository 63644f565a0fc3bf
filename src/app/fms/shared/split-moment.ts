import { yearFirst } from '@app/services/dates';

/**
 * The day and the minute of "yyyy-MM-dd HH:mm:ss", for the fields of a form. Servers leave out what is not known, or write
 * the blank between the two alone.
 */
export function splitMoment(text?: string | null) {
  const moment = yearFirst(text).trim();
  return [moment.slice(0, 10), moment.slice(11, 16)];
}
