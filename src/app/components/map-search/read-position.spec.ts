import { expect, it } from 'vitest';
import { parseTypedPosition } from './read-position';

it.each([
  ['12.97, 77.59', { lat: 12.97, lng: 77.59 }],
  ['12.9716° N, 77.5946° E', { lat: 12.9716, lng: 77.5946 }],
  ['33.87s,58.4 w', { lat: -33.87, lng: -58.4 }],
  ['77.5946° E, 12.9716° N', undefined],
  ['12 North Street, Suvarnapur', undefined],
  ['12,', undefined],
])('a map search for %j finds the coordinates %j', (text, position) =>
  expect(parseTypedPosition(text)).toEqual(position),
);
