import { Pipe, PipeTransform } from '@angular/core';
import { hasValue } from './missing-values';

/** Kilometres with one decimal, without their unit where a heading names it. A text that is no number stays as it came. */
export function roundToOneDecimal(kilometres: unknown) {
  const number = hasValue(kilometres) ? Number(kilometres) : NaN;
  if (Number.isFinite(number)) return String(Math.round(number * 10) / 10);
  return (typeof kilometres === 'string' && kilometres) || '–';
}

/** A distance in kilometres as people read it, or with all its decimals. Some texts name the unit themselves. */
@Pipe({ name: 'distance' })
export class DistancePipe implements PipeTransform {
  transform(kilometres: unknown, decimals?: 'all') {
    const text = decimals && hasValue(kilometres) ? String(kilometres) : roundToOneDecimal(kilometres);
    return /[a-z]/i.test(text) ? text : `${text} km`;
  }
}
