import { Pipe, PipeTransform } from '@angular/core';
import { hasValue } from './missing-values';

/**
 * Rounds kilometres to one decimal place, without adding a unit. Returns other text unchanged, and a dash for missing
 * values.
 */
export function roundToOneDecimal(kilometres: unknown) {
  const number = hasValue(kilometres) ? Number(kilometres) : NaN;
  if (Number.isFinite(number)) return String(Math.round(number * 10) / 10);
  return (typeof kilometres === 'string' && kilometres) || '–';
}

/**
 * Formats a distance as "12.3 km", or with all decimal places if you pass `'all'`. Doesn't add a unit if the text
 * already contains one.
 */
@Pipe({ name: 'distance' })
export class DistancePipe implements PipeTransform {
  transform(kilometres: unknown, decimals?: 'all') {
    const text = decimals && hasValue(kilometres) ? String(kilometres) : roundToOneDecimal(kilometres);
    return /[a-z]/i.test(text) ? text : `${text} km`;
  }
}
