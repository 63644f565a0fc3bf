import { Pipe, PipeTransform } from '@angular/core';
import { isKnown } from './known';

/** Kilometres with one decimal, without their unit where a heading names it. What is no number is not known. */
export function oneDecimal(kilometres: unknown) {
  const number = isKnown(kilometres) ? Number(kilometres) : NaN;
  return Number.isFinite(number) ? String(Math.round(number * 10) / 10) : '–';
}

/** A distance in kilometres as people read it. */
@Pipe({ name: 'distance' })
export class DistancePipe implements PipeTransform {
  transform = (kilometres: unknown) => `${oneDecimal(kilometres)} km`;
}
