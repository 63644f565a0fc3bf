import { expect, it } from 'vitest';
import { region, states } from './places';

it('every region has cities, without duplicates', () => {
  const regions = Object.values(region).flatMap(names => names || []);
  expect(regions).toHaveLength(36 + 1 + 26 + 16);
  expect(Object.keys(states).sort()).toEqual([...regions].sort());
  for (const cities of Object.values(states)) expect(new Set(cities).size).toBe(cities?.length);
});
