import { describe, expect, it } from 'vitest';
import { calculateRadius, isStraightContinuation, findPointToEast, parseBounds, formatZone } from './geometry';

describe('distances on the ground', () => {
  it.each([
    [0, 0, 0, 0.001, 111],
    [0, 0, 0, 499.5 / 111_319.49, 500],
    [11.127123, 78.656891, 11.127123, 78.6614686, 500],
    [60, 10, 61, 10, 111_319],
    [10, 179.9995, 10, -179.9995, 110],
  ])('%d,%d to %d,%d is %d m', (lat1, lng1, lat2, lng2, metres) => {
    expect(calculateRadius(lat1, lng1, lat2, lng2)).toBe(metres);
    expect(calculateRadius(lat2, lng2, lat1, lng1)).toBe(metres);
  });

  it.each([
    [12.97, 500],
    [-45, 20_000],
    [60, 100_000],
  ])('the point due east at latitude %d is %d m away, and slightly closer to the equator', (lat, metres) => {
    const east = findPointToEast({ lat, lng: 77.59 }, metres);
    expect(calculateRadius(lat, 77.59, east.lat, east.lng)).toBe(metres);
    expect(east.lng).toBeGreaterThan(77.59);
    expect(Math.abs(east.lat)).toBeLessThan(Math.abs(lat));
  });
});

it.each([
  [0, 1],
  [11.127123, 500],
  [-60, 75_000],
])('a zone at latitude %d with a radius of %i m is the same after formatting and parsing', (lat, radius) => {
  const centre = { lat, lng: 78.656891 };
  expect(parseBounds(formatZone(centre, radius))).toEqual({ centre, radius });
});

it.each([null, '', '13,77', 'Polygon'])('%j is not a valid zone', bounds => {
  expect(parseBounds(bounds)).toBeUndefined();
});

it.each([
  ['a step in the same direction', [0, 2], [0, 3], true],
  ['no movement', [0, 2], [0, 2], true],
  ['a turn', [0, 2], [1, 3], false],
  ['a step back', [0, 2], [0, 1], false],
  ['a jump', [0, 2.5], [0, 3], false],
])('whether a trail leads straight on after %s', (_description, start, end, isStraight) => {
  const lastSegment = [
    [0, 0],
    [0, 2],
  ];
  expect(isStraightContinuation(lastSegment, [start, end])).toBe(isStraight);
});
