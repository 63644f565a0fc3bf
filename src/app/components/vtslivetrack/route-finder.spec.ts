import { expect, it } from 'vitest';
import { Directions, extractRoute } from './route-finder';

const geometry: NonNullable<Directions['features']>[0]['geometry'] = {
  coordinates: [
    [77, 12],
    [77.1, 12],
    [77.1, 12.1],
  ],
};
const createDirections = (distance: number, more = {}): Directions => ({
  features: [{ geometry, properties: { summary: { distance } } }],
  ...more,
});

it.each([
  ['follows a route as long as the driven distance', createDirections(90.9), 0.05, 3],
  ['takes the straight line if the route is much longer than the driven distance', createDirections(91), 0.05, 2],
  ['takes the straight line if the driven distance is unknown', createDirections(1), undefined, 2],
  ['takes the straight line if the route has no length', { features: [{ geometry }] }, 0.05, 2],
  ['has no route after an error', createDirections(50, { error: 'quota' }), 0.05, undefined],
  ['has no route after an error message', { message: 'no route' }, 0.05, undefined],
  ['has no route without a response', null, 0.05, undefined],
])('the live marker %s', (_behaviour, directions, drivenKilometres, pointCount) => {
  expect(extractRoute(directions, drivenKilometres)?.length).toBe(pointCount);
});
