/*
 * Checks how the yearly figures become grouped table columns, and how those columns become the two
 * heading rows of the exported file.
 */
import { buildGroupedHeadings } from '@app/blocks/grid-export';
import { expect, it } from 'vitest';
import { toFileColumns, buildYearColumns } from './renewal-years';

it('groups the numbers by the providers in the response', () => {
  // The first year lacks active counts, so in order of appearance both renewal fields come before
  // any active one.
  const columns = buildYearColumns({
    serviceprovider: [null, 'Airtel M2M', 'Orbit'],
    data: [
      { year: 2025, 'Airtel M2Mrenewal': 1, orbitrenewal: 3 },
      { year: 2026, 'Airtel M2Mrenewal': 1, airtelm2mActive: 2, orbitrenewal: 3, orbitactive: 4, Other: 5 },
    ],
  });
  // 'Other' has no display name and no 'renewal' in it, so it becomes 'other Active'.
  expect(columns.map(({ group, title }) => [group, title].filter(Boolean).join(' '))).toEqual([
    'Year',
    'Airtel M2M Renewal',
    'Airtel M2M Active',
    'Orbit Renewal',
    'Orbit Active',
    'other Active',
  ]);
  expect(buildGroupedHeadings(toFileColumns(columns))).toEqual({
    groups: [
      { title: 'Year', span: 1 },
      { title: 'airtelm2m', span: 2 },
      { title: 'orbit', span: 2 },
      { title: 'other', span: 1 },
    ],
    headers: ['', 'Renewal', 'Active', 'Renewal', 'Active', 'Active'],
  });
  // Without data, the year column remains.
  expect(buildYearColumns({})).toHaveLength(1);
});
