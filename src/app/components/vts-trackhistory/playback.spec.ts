import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import type { BoundMap } from '@app/services/maps/bound-map';
import { Playback } from './playback';
import { getStepInterval, getTimeRange, type TrackPoint } from './track';

const createPoint = (latitude: number, speed: number | string, odometer = 100): TrackPoint => ({
  latitude,
  longitude: latitude && 77,
  speed,
  vehicleStatus: speed ? '' : 'Stop',
  timeStamp: '2026-03-05 09:05:03 AM',
  odometer,
});

/** Every latitude that the marker has been at, in order. */
let markerLatitudes: number[];
/** Latitudes of the trail drawn behind the marker, one list per move. */
let trails: number[][];
const map = {
  addMarker: ({ lat }) => markerLatitudes.push(lat),
  moveMarker: (_id, _lng, lat, _icon, _content, trail) => {
    markerLatitudes.push(lat);
    trails.push(trail.map(position => position.lat));
  },
  keepInSight: () => undefined,
  fitBounds: () => undefined,
} as Partial<BoundMap> as BoundMap;
const createPlayback = (...points: TrackPoint[]) => new Playback(map, points, 1000, () => undefined);

beforeEach(() => {
  [markerLatitudes, trails] = [[], []];
  vi.useFakeTimers();
});
afterEach(() => vi.useRealTimers());

it('the playback moves to the next point with movement in each step, and starts again after the end', () => {
  const playback = createPlayback(
    createPoint(1, 30, 500),
    createPoint(2, 30, 750),
    createPoint(3, 0),
    createPoint(4, '0'),
    createPoint(5, 20),
    createPoint(6, 0),
  );
  playback.play();
  expect(markerLatitudes).toEqual([1, 2]);
  expect(playback.currentReading()).toMatchObject({
    status: 'Running',
    timeStamp: '2026-03-05 09:05:03',
    drivenKilometres: '1.250',
  });
  vi.advanceTimersByTime(1000);
  expect(markerLatitudes.at(-1)).toBe(5);
  expect(trails.at(-1)).toEqual([2, 3, 4, 5]);
  vi.advanceTimersByTime(1000);
  expect([markerLatitudes.at(-1), playback.state(), playback.currentReading()?.drivenKilometres]).toEqual([
    6,
    'paused',
    '1.650',
  ]);

  playback.play();
  expect(markerLatitudes.slice(-2)).toEqual([1, 2]);
  expect(playback.currentReading()?.drivenKilometres).toBe('1.250');
});

it('the playback of a track without movement ends after one step', () => {
  const playback = createPlayback(createPoint(1, 0), createPoint(2, 0), createPoint(3, 0));
  playback.play();
  expect([markerLatitudes.at(-1), playback.state()]).toEqual([3, 'paused']);
});

it('the playback skips points at 0, 0, where devices without GPS reception claim to be, but counts their distance', () => {
  const playback = createPlayback(createPoint(0, 30), createPoint(1, 30), createPoint(0, 30), createPoint(2, 30));
  playback.play();
  vi.advanceTimersByTime(1000);
  expect(markerLatitudes).toEqual([1, 1, 2]);
  expect(playback.currentReading()?.drivenKilometres).toBe('0.400');
});

it('the playback applies a new speed at once, and stands still while it is paused', () => {
  const playback = createPlayback(...Array.from({ length: 30 }, (_, i) => createPoint(i + 1, 30)));
  playback.setStepInterval(65);
  expect(markerLatitudes).toEqual([]);
  playback.play();
  vi.advanceTimersByTime(130);
  playback.setStepInterval(500);
  expect(markerLatitudes.at(-1)).toBe(5);
  playback.pause();
  vi.advanceTimersByTime(5000);
  expect(markerLatitudes.at(-1)).toBe(5);
});

it.each([
  [0, 1000],
  [125, 1000],
  [250, 500],
  [500, 125],
  [1000, 65],
  [1001, undefined],
  [-1, undefined],
])('playback speed: at %i on the slider, a step takes %s ms', (sliderValue, interval) =>
  expect(getStepInterval(sliderValue)).toBe(interval),
);

it('track history: "today" and the last hours end now, "yesterday" ends at midnight', () => {
  const now = new Date('2026-03-05T10:00:00Z');
  expect(getTimeRange('today', now)).toEqual({ from: new Date(2026, 2, 5), to: now });
  expect(getTimeRange('yesterday', now)).toEqual({
    from: new Date(2026, 2, 4),
    to: new Date(2026, 2, 4, 23, 59, 59),
  });
  expect(getTimeRange('6', now)).toEqual({ from: new Date('2026-03-05T04:00:00Z'), to: now });
});
