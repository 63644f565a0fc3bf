import { Pipe, PipeTransform } from '@angular/core';

/** Whether a value exists. Servers leave out missing values, or send `null` or an empty string. */
export const hasValue = (value: unknown) => value !== undefined && value !== null && value !== '';

/** Returns a copy of a record without its empty fields, for requests that must not contain them. */
export const withoutEmptyValues = <T extends object>(record: T) =>
  Object.fromEntries(Object.entries(record).filter(([, value]) => hasValue(value)));

/** Texts that some servers send for missing values. */
const placeholders = ['---', ','];

/** Returns a value from a server as a string, or an empty string if it is missing. */
export function textOrEmpty(value?: string | number | null) {
  const text = String(value ?? '').trim();
  return placeholders.includes(text) ? '' : text;
}

/** Shows a missing value as a dash. 0 is not missing. */
@Pipe({ name: 'orDash' })
export class OrDashPipe implements PipeTransform {
  transform = (value: unknown) => (hasValue(value) ? value : '–');
}
