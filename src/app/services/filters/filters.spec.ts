import { describe, expect, it } from 'vitest';
import { LiveRecord } from '../live/live-record';
import { FilterPipe } from './filter.pipe';
import { SearchAlertPipe } from './search-alert.pipe';
import { SearchManageFleetsService, SearchPipe, SearchuserPipe } from './search.pipes';

describe('the text searches', () => {
  const users = [
    { userName: 'Ann Lee', contact: '98 76' },
    { userName: '', contact: '12 34 56' },
    { userName: null, contact: null },
  ];

  it.each([
    ['ann lee', [0]],
    ['9876', []],
    ['3 45', [1]],
    ['', [0, 1, 2]],
  ])('find users by the text %o in their name, or in their contact if they have no name', (terms, expectedIndexes) => {
    expect(new SearchuserPipe().transform(users, terms)).toEqual(expectedIndexes.map(i => users[i]));
  });

  it('ignore spaces in plate numbers, and only compare the first filled field of a fleet', () => {
    const fleets = [
      { name: 'North', email: 'a@b' },
      null,
      { name: '', email: 'north@b' },
      { name: 'A', email: 'north' },
    ];
    expect(new SearchPipe().transform([{ plateNo: 'KA01 AB7788' }, { plateNo: null }], 'ka 01')).toHaveLength(1);
    expect(new SearchManageFleetsService().transform(fleets as { name: string }[], 'north')).toEqual([
      fleets[0],
      fleets[2],
    ]);
  });
});

describe('the alert search', () => {
  const alerts = [
    { plateNo: 'KA 01', alertTypes: 'ENGINESTATUS', description: 'Engine ON', timeStamp: '2026-03-01 08:00:00' },
    { plateNo: 'KA 02', alertTypes: 'ENGINESTATUS', description: 'Engine off', timeStamp: '01-03-2026 10:00:00' },
    { plateNo: 'KA 03', alertTypes: 'POWERCUT', timeStamp: '2026-03-01 09:00:00' },
    { plateNo: '', alertTypes: 'POWERCUT', timeStamp: '2026-03-01 07:00:00' },
    { plateNo: 4711, alertTypes: 'STOP', timeStamp: '2026-03-01 06:00:00' },
  ];

  it.each([
    ['', [1, 2, 0, 3, 4]],
    ['Engine On', [0]],
    ['of', [1]],
    ['power cut', [2]],
    ['ka0', [1, 2, 0]],
    ['471', [4]],
  ])('for %o returns the newest alerts first, and leaves the original list unchanged', (terms, expectedIndexes) => {
    const originalList = [...alerts];
    expect(new SearchAlertPipe().transform(originalList, terms)).toEqual(expectedIndexes.map(i => alerts[i]));
    expect(originalList).toEqual(alerts);
  });
});

describe('the status filter', () => {
  const vehicle = (vin: string, status = 'Idle') => ({ vin, status }) as LiveRecord;
  const fleet = [vehicle('A'), vehicle('B', 'Running'), vehicle('C')];

  it.each([
    ['All', 2, 'AB'],
    ['Idle', 9, 'AC'],
    ['idle', 9, ''],
    ['Vin', 9, 'CAC'],
  ])('for "%s" returns the first %i vehicles: %s', (terms, count, expectedVins) => {
    const vehicles = new FilterPipe().transform(fleet, terms, count, ['C', 'X', 'A', 'C'])!;
    expect(vehicles.map(({ vin }) => vin)).toEqual([...expectedVins]);
  });
});
