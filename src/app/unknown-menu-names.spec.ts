import { expect, it } from 'vitest';
import { findUnknownActions, findUnknownMenuNames } from './unknown-menu-names';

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

it('finds unknown actions in a card menu', () => {
  const cardMenu = {
    ASSETS: ['Live Track', 'Odometer', 'LiveTrack'],
    CAR: null,
    BUS: ['LiveTrack'],
    TRUCK: 'Trip,Link',
  };
  expect(findUnknownActions(cardMenu)).toEqual(['LiveTrack', 'Trip,Link']);
  expect(findUnknownActions(['Trip'])).toEqual(['["Trip"]']);
  expect(findUnknownActions(undefined)).toEqual([]);
});
