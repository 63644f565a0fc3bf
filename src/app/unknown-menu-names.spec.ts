import { expect, it } from 'vitest';
import { findUnknownMenuNames } from './unknown-menu-names';

it('knows the names of menu entries, rights, reports and alerts', () => {
  const knownNames = [
    'Grid view',
    'FmsTrips',
    'Stocks',
    'Log-out',
    'Delete',
    'new-report',
    'Speed_Report',
    'OVERSPEED',
  ];
  expect(findUnknownMenuNames([...knownNames, 'fms_tripreport', 'Trips', 'Trips', null, 'dashboard'])).toEqual([
    'Trips',
    'dashboard',
  ]);
});
