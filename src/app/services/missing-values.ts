import { Pipe, PipeTransform } from '@angular/core';

/** Servers leave out what they don't know, or write null or an empty text. */
export const hasValue = (value: unknown) => value !== undefined && value !== null && value !== '';

/** Some records are sent without the entries that are empty. */
export const withoutEmptyValues = <T extends object>(body: T) =>
  Object.fromEntries(Object.entries(body).filter(([, value]) => hasValue(value)));

/** A text, or none where servers write dashes or a lone comma. Some write numbers without quotes. */
export function textOrEmpty(written?: string | number | null) {
  const text = String(written ?? '').trim();
  return ['---', ','].includes(text) ? '' : text;
}

/** What is not known reads as a dash, and 0 as 0. */
@Pipe({ name: 'orDash' })
export class OrDashPipe implements PipeTransform {
  transform = (value: unknown) => (hasValue(value) ? value : '–');
}
