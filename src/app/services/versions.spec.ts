import { expect, it } from 'vitest';
import { isNewer } from './versions';

it.each([
  ['4.10', '4.9', true],
  ['4.9', '4.10', false],
  ['v1.10', 'v1.9', true],
  ['1.0', 1, false],
  [2, 1.9, true],
])('whether version %s is newer than %s: %s', (published, own, isPublishedNewer) => {
  expect(isNewer(published, own)).toBe(isPublishedNewer);
});
