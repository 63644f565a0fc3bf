import { expect, it } from 'vitest';
import { withoutCommas } from './numbers';

it.each([
  ['12,500', '12500'],
  ['1,25,000.50', '125000.50'],
  ['-1,000', '-1000'],
  ['12,5', '12,5'],
  ['1,2,3', '1,2,3'],
])('reads %s as %s', (typed, number) => {
  expect(withoutCommas(typed)).toBe(number);
});
