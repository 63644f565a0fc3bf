import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import type { BoundMap } from '@app/services/maps/bound-map';
import { Playback } from './playback';
import { getStepInterval, getTimeRange, type TrackPoint } from './track';

const point = (latitude: number, speed: number | string, odometer = 100): TrackPoint => ({
  latitude,
  longitude: latitude && 77,
  speed,
  vehicleStatus: speed ? '' : 'Stop',
  timeStamp: '2026-03-05 09:05:03 AM',
  odometer,
});

let places: number[];
let trails: number[][];
const map = {
  addMarker: ({ lat }) => places.push(lat),
  moveMarker: (_id, _lng, lat, _icon, _content, trail) => {
    places.push(lat);
    trails.push(trail.map(place => place.lat));
  },
  keepInSight: () => undefined,
  fitBounds: () => undefined,
} as Partial<BoundMap> as BoundMap;
const playback = (...points: TrackPoint[]) => new Playback(map, points, 1000, () => undefined);

beforeEach(() => {
  [places, trails] = [[], []];
  vi.useFakeTimers();
});
afterEach(() => vi.useRealTimers());

it('goes on to the next moving point in each step, and stays at the end', () => {
  const played = playback(point(1, 30, 500), point(2, 30, 750), point(3, 0), point(4, '0'), point(5, 20), point(6, 0));
  played.play();
  expect(places).toEqual([1, 2]);
  expect(played.moment()).toMatchObject({ status: 'Running', timeStamp: '2026-03-05 09:05:03', odometer: '1.250' });
  vi.advanceTimersByTime(1000);
  expect(places.at(-1)).toBe(5);
  expect(trails.at(-1)).toEqual([2, 3, 4, 5]);
  vi.advanceTimersByTime(1000);
  expect([places.at(-1), played.state(), played.moment()?.odometer]).toEqual([6, 'paused', '1.650']);

  played.play();
  expect(places.slice(-2)).toEqual([1, 2]);
  expect(played.moment()?.odometer).toBe('1.250');
});

it('ends a track without movement in one step', () => {
  const played = playback(point(1, 0), point(2, 0), point(3, 0));
  played.play();
  expect([places.at(-1), played.state()]).toEqual([3, 'paused']);
});

it('counts the way of a lost device, but never drives to where it claims to be', () => {
  const played = playback(point(0, 30), point(1, 30), point(0, 30), point(2, 30));
  played.play();
  vi.advanceTimersByTime(1000);
  expect(places).toEqual([1, 1, 2]);
  expect(played.moment()?.odometer).toBe('0.400');
});

it('goes one step at once when its speed changes while it plays, and rests when paused', () => {
  const played = playback(...Array.from({ length: 30 }, (_, i) => point(i + 1, 30)));
  played.setInterval(65);
  expect(places).toEqual([]);
  played.play();
  vi.advanceTimersByTime(130);
  played.setInterval(500);
  expect(places.at(-1)).toBe(5);
  played.pause();
  vi.advanceTimersByTime(5000);
  expect(places.at(-1)).toBe(5);
});

it.each([
  [0, 1000],
  [125, 1000],
  [250, 500],
  [500, 125],
  [1000, 65],
  [1001, undefined],
  [-1, undefined],
])('at %i on the scale a step takes %s ms', (scale, interval) => expect(getStepInterval(scale)).toBe(interval));

it('asks for whole days until the last second, and for hours up to now', () => {
  const now = new Date('2026-03-05T10:00:00Z');
  expect(getTimeRange('today', now)).toEqual({ from: new Date(2026, 2, 5), to: now });
  expect(getTimeRange('yesterday', now)).toEqual({ from: new Date(2026, 2, 4), to: new Date(2026, 2, 4, 23, 59, 59) });
  expect(getTimeRange('6', now)).toEqual({ from: new Date('2026-03-05T04:00:00Z'), to: now });
});
