import { expect, it } from 'vitest';
import { DistancePipe } from './distance';

it.each([
  [857.46, '857.5 km'],
  ['0', '0 km'],
  ['', '– km'],
  [null, '– km'],
  [NaN, '– km'],
  ['1,234.5', '1,234.5 km'],
  ['120.5 km', '120.5 km'],
])('shows the distance %j as %s', (kilometres, text) => expect(new DistancePipe().transform(kilometres)).toBe(text));
