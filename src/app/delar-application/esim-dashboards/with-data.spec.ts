/*
 * Checks which answers `withData` passes on: an empty object counts, but an object with other
 * fields and no `data` doesn't.
 */
import { expect, it } from 'vitest';
import { withData } from './with-data';

it.each([
  [{ data: [{ sales: 1 }] }, true],
  [{ month: null, data: [] }, true],
  [{}, true],
  [{ message: 'error' }, false],
  [{ data: null }, false],
  [{ data: [null] }, false],
  ['No Data', false],
])('%o counts as an answer: %o', (answer, counts) => {
  expect(withData(answer) !== undefined).toBe(counts);
});
