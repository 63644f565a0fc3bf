import { expect, it } from 'vitest';
import { calculateTotal } from './job-card';

it.each([
  [[], 0],
  [[['12.75', '2']], 24],
  [
    [
      ['', '2'],
      ['10', '3'],
    ],
    30,
  ],
  [
    [
      ['12.75', '2'],
      ['10', '3.9'],
    ],
    54,
  ],
])('counts whole units only: %j', (lines, total) => {
  expect(calculateTotal(lines.map(([rate, quantity]) => ({ rate, quantity })))).toBe(total);
});
