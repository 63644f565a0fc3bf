import { expect, it } from 'vitest';
import { MarkerAnimation } from './journey';

const at = (lng: number) => ({ lat: 0, lng });
const seen = (journey: MarkerAnimation, now: number) => journey.advance(now).map(({ lng }) => Math.round(lng * 100) / 100);

it('takes three seconds from point to point, and then rests', () => {
  const journey = new MarkerAnimation(at(0));
  journey.addPoints([at(1), at(2)], 1000, 10_000);
  expect(seen(journey, 1000)).toEqual([0, 0]);
  expect(seen(journey, 2500)).toEqual([0, 0.5]);
  expect(seen(journey, 5500)).toEqual([0.5, 1, 1.5]);
  expect(seen(journey, 90_000)).toEqual([1.5, 2]);
  expect(journey.isFinished).toBe(true);
  expect(seen(journey, 91_000)).toEqual([]);
});

it('hurries at an even speed to be there by the next report, and leaves no point out', () => {
  const journey = new MarkerAnimation(at(0));
  journey.addPoints([at(1), at(4), at(10)], 0, 1000);
  expect(seen(journey, 250)).toEqual([0, 1, 2.5]);
  expect(seen(journey, 1000)).toEqual([2.5, 4, 10]);
  // What stands draws all at once, and what comes late has its own time.
  journey.addPoints([at(20)], 5000, 0);
  expect(seen(journey, 5000)).toEqual([10, 20]);
});

it('catches up when points come while it is still under way', () => {
  const journey = new MarkerAnimation(at(0));
  journey.addPoints([at(1)], 0, 10_000);
  expect(seen(journey, 1500)).toEqual([0, 0.5]);
  journey.addPoints([at(2), at(3)], 1500, 2500);
  expect(seen(journey, 3000)).toEqual([0.5, 1, 1]);
  expect(seen(journey, 4000)).toEqual([1, 2, 3]);
});
