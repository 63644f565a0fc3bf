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
])('reads %j as "%s"', (given, number) => expect(toNumberText(given)).toBe(number));

it.each(['abc', '12 apples', 'ten', '1640,50', ''])('takes "%s" for no number', text => {
  expect(isNumberText(text)).toBe(false);
});
