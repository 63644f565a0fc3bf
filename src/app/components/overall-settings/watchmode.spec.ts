import { expect, it } from 'vitest';
import { readWatchmode, formatWatchmode } from './watchmode';

it.each([
  [undefined, false, '0'],
  ['', false, '0'],
  ['0', false, '0'],
  [0, false, '0'],
  [1, true, '1'],
  ['21', true, '12'],
  ['13', true, '13'],
  ['1x3', true, '13'],
  [4, true, '0'],
])('a watch mode of %o is on: %o, and is saved as %o', (watchmode, isOn, savedWatchmode) => {
  const parsed = readWatchmode(watchmode);
  expect(parsed.isOn).toBe(isOn);
  expect(formatWatchmode(parsed.watched)).toBe(savedWatchmode);
});
