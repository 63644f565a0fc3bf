import { Pipe, PipeTransform } from '@angular/core';

/** Whether a value exists. Servers leave out missing values, or send `null` or an empty string. */
export const hasValue = (value: unknown) => value !== undefined && value !== null && value !== '';

/** Returns a copy of a record without its empty fields, for requests that must not contain them. */
export const withoutEmptyValues = <T extends object>(body: T) =>
  Object.fromEntries(Object.entries(body).filter(([, value]) => hasValue(value)));

/**
 * Returns a value from a server as a string. "---" and ",", which some servers send for missing values, become empty.
 */
export function textOrEmpty(written?: string | number | null) {
  const text = String(written ?? '').trim();
  return ['---', ','].includes(text) ? '' : text;
}

/** Shows a missing value as a dash. 0 is not missing. */
@Pipe({ name: 'orDash' })
export class OrDashPipe implements PipeTransform {
  transform = (value: unknown) => (hasValue(value) ? value : '–');
}
