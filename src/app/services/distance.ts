import { Pipe, PipeTransform } from '@angular/core';
import { isKnown } from './known';

/** Kilometres with one decimal, without their unit where a heading names it. A text that is no number stays as it came. */
export function oneDecimal(kilometres: unknown) {
  const number = isKnown(kilometres) ? Number(kilometres) : NaN;
  if (Number.isFinite(number)) return String(Math.round(number * 10) / 10);
  return (typeof kilometres === 'string' && kilometres) || '–';
}

/** A distance in kilometres as people read it, or with all its decimals. Some texts name the unit themselves. */
@Pipe({ name: 'distance' })
export class DistancePipe implements PipeTransform {
  transform(kilometres: unknown, decimals?: 'all') {
    const text = decimals && isKnown(kilometres) ? String(kilometres) : oneDecimal(kilometres);
    return /[a-z]/i.test(text) ? text : `${text} km`;
  }
}
