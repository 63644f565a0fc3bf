import { expect, it } from 'vitest';
import { isNumberText, toNumberText } from './numbers';

it.each([
  ['12,500', '12500'],
  ['1,25,000.50', '125000.50'],
  ['-1,000', '-1000'],
  ['12,5', '12,5'],
  ['1,2,3', '1,2,3'],
  [' 1,640.50 ', '1640.50'],
  [0, '0'],
  [null, ''],
  [undefined, ''],
])('number fields show %j as "%s"', (value, text) => expect(toNumberText(value)).toBe(text));

it.each(['abc', '12 apples', 'ten', '1640,50', ''])('number fields refuse "%s"', text => {
  expect(isNumberText(text)).toBe(false);
});
