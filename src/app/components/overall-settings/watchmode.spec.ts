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
])('a watch mode of %o reads as on: %o, and is written %o', (watchmode, isOn, written) => {
  const read = readWatchmode(watchmode);
  expect(read.isOn).toBe(isOn);
  expect(formatWatchmode(read.watched)).toBe(written);
});
