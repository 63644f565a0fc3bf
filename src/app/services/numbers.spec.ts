import { expect, it } from 'vitest';
import { formatCount, parseWholeNumber, parseNumber } from './numbers';

it.each([
  [1500, 1500],
  ['12,500', 12_500],
  ['1,25,000.00', 125_000],
  ['+1,640.50 ', 1640.5],
  ['-0.5', -0.5],
  ['12,5', NaN],
  ['1,2,3', NaN],
  ['12 km', NaN],
  ['---', NaN],
  [' ', NaN],
  [null, NaN],
  [undefined, NaN],
])('parses %j as the number %d', (value, number) => expect(parseNumber(value)).toBe(number));

it.each([
  ['1,200', 1200],
  ['85.7 km', 85],
  ['12,500 km', 12_500],
  ['40-80', 40],
  ['1,200-1,600', 1200],
  ['none', 0],
  [null, 0],
])('parses %j as the whole number %d', (value, number) => expect(parseWholeNumber(value)).toBe(number));

it.each([
  [0, '0 vehicles'],
  [1, '1 vehicle'],
  [1200, '1,200 vehicles'],
])('formats a count of %d as "%s"', (count, text) => expect(formatCount(count, 'vehicle')).toBe(text));
