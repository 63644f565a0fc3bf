import { Pipe, PipeTransform } from '@angular/core';

/** Kilometres with one decimal, without their unit where a heading names it. What is no number is not known. */
export function oneDecimal(kilometres: unknown) {
  const known = Number(kilometres ?? NaN);
  return Number.isFinite(known) ? String(Math.round(known * 10) / 10) : '–';
}

/** A distance in kilometres as people read it. */
@Pipe({ name: 'distance' })
export class DistancePipe implements PipeTransform {
  transform = (kilometres: unknown) => `${oneDecimal(kilometres)} km`;
}
