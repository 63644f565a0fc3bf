import { expect, it } from 'vitest';
import { countEntries } from './rows';

it.each([
  [[], 0],
  [['10', '2.9', 3, null], 15],
  [['-3', 1], -2],
])('income and expense groups: vehicles with %j entries have %j in total', (numbers, count) => {
  expect(countEntries(numbers.map(number => ['KA01', '99.50', number]))).toBe(count);
});
