import { expect, it } from 'vitest';
import { Directions, extractRoute } from './ways';

const way: NonNullable<Directions['features']>[0]['geometry'] = {
  coordinates: [
    [77, 12],
    [77.1, 12],
    [77.1, 12.1],
  ],
};
const answer = (distance: number, more = {}): Directions => ({
  features: [{ geometry: way, properties: { summary: { distance } } }],
  ...more,
});

it.each([
  ['a way as long as the vehicle has driven', answer(90.9), 0.05, 3],
  ['a detour', answer(91), 0.05, 2],
  ['a vehicle that does not tell', answer(1), undefined, 2],
  ['a way without a length, as between two equal points', { features: [{ geometry: way }] }, 0.05, 2],
  ['a refusal', answer(50, { error: 'quota' }), 0.05, undefined],
  ['a refusal of another kind', { message: 'no route' }, 0.05, undefined],
  ['no answer', null, 0.05, undefined],
])('%s', (_case, directions, travelled, points) => {
  expect(extractRoute(directions, travelled)?.length).toBe(points);
});
