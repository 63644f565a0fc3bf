import { Pipe, PipeTransform } from '@angular/core';

/**
 * Whether a value is present. If a value is missing, servers leave out the field, or send `null` or an empty string.
 */
export const hasValue = (value: unknown) => value !== undefined && value !== null && value !== '';

/** Returns a copy of a record without its empty fields, which some requests must not contain. */
export const withoutEmptyValues = <T extends object>(record: T) =>
  Object.fromEntries(Object.entries(record).filter(([, value]) => hasValue(value)));

/** Strings that some servers send in place of missing values. */
const placeholders = ['---', ','];

/** Converts a value from a server to a trimmed string. Missing values and placeholders become an empty string. */
export function textOrEmpty(value?: string | number | null) {
  const text = String(value ?? '').trim();
  return placeholders.includes(text) ? '' : text;
}

/** Shows a dash for missing values. 0 doesn't count as missing. */
@Pipe({ name: 'orDash' })
export class OrDashPipe implements PipeTransform {
  transform = (value: unknown) => (hasValue(value) ? value : '–');
}
