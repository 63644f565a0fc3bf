import { Pipe, PipeTransform } from '@angular/core';
import { hasValue } from './missing-values';

/**
 * Formats kilometres with one decimal and without a unit. Returns other texts unchanged, and a dash for missing values.
 */
export function roundToOneDecimal(kilometres: unknown) {
  const number = hasValue(kilometres) ? Number(kilometres) : NaN;
  if (Number.isFinite(number)) return String(Math.round(number * 10) / 10);
  return (typeof kilometres === 'string' && kilometres) || '–';
}

/**
 * Formats a distance as "12.3 km". With `'all'`, keeps all decimals. Texts that already contain a unit don't get
 * another.
 */
@Pipe({ name: 'distance' })
export class DistancePipe implements PipeTransform {
  transform(kilometres: unknown, decimals?: 'all') {
    const text = decimals && hasValue(kilometres) ? String(kilometres) : roundToOneDecimal(kilometres);
    return /[a-z]/i.test(text) ? text : `${text} km`;
  }
}
