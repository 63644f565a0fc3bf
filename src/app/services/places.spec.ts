import { expect, it } from 'vitest';
import { regionsByCountry, citiesByRegion } from './places';

it('every region has cities, without duplicates', () => {
  const regions = Object.values(regionsByCountry).flatMap(names => names || []);
  expect(regions).toHaveLength(36 + 1 + 26 + 16);
  expect(Object.keys(citiesByRegion).sort()).toEqual([...regions].sort());
  for (const cities of Object.values(citiesByRegion)) expect(new Set(cities).size).toBe(cities?.length);
});
