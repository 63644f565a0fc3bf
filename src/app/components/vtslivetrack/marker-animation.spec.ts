import { expect, it } from 'vitest';
import { MarkerAnimation } from './marker-animation';

const at = (lng: number) => ({ lat: 0, lng });
/** Advances the animation, and returns the longitudes along the marker's path. */
const advance = (animation: MarkerAnimation, now: number) =>
  animation.advance(now).map(({ lng }) => Math.round(lng * 100) / 100);

it('the live marker takes three seconds from point to point, and then stands still', () => {
  const animation = new MarkerAnimation(at(0));
  animation.addPoints([at(1), at(2)], 1000, 10_000);
  expect(advance(animation, 1000)).toEqual([0, 0]);
  expect(advance(animation, 2500)).toEqual([0, 0.5]);
  expect(advance(animation, 5500)).toEqual([0.5, 1, 1.5]);
  expect(advance(animation, 90_000)).toEqual([1.5, 2]);
  expect(animation.isFinished).toBe(true);
  expect(advance(animation, 91_000)).toEqual([]);
});

it('the live marker moves faster, at an even speed, to reach the last point in time', () => {
  const animation = new MarkerAnimation(at(0));
  animation.addPoints([at(1), at(4), at(10)], 0, 1000);
  expect(advance(animation, 250)).toEqual([0, 1, 2.5]);
  expect(advance(animation, 1000)).toEqual([2.5, 4, 10]);
  // With no time to get there, the marker jumps straight to the next point.
  animation.addPoints([at(20)], 5000, 0);
  expect(advance(animation, 5000)).toEqual([10, 20]);
});

it('the live marker catches up if new points come while it is moving', () => {
  const animation = new MarkerAnimation(at(0));
  animation.addPoints([at(1)], 0, 10_000);
  expect(advance(animation, 1500)).toEqual([0, 0.5]);
  animation.addPoints([at(2), at(3)], 1500, 2500);
  expect(advance(animation, 3000)).toEqual([0.5, 1, 1]);
  expect(advance(animation, 4000)).toEqual([1, 2, 3]);
});
