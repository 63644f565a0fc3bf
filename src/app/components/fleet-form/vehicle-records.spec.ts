import { expect, it } from 'vitest';
import { readRow } from './vehicle-entry';
import { assignment, splitManagers, vehicleUpdate } from './vehicle-records';

it.each([
  ['2024-03-15', '2025-03-14'],
  ['2024-01-01', '2024-12-31'],
  ['2024-03-01', '2025-02-28'],
  ['2024-02-29', '2025-02-28'],
])('the warranty of a device assigned on %s ends on %s', (day, end) => {
  const record = assignment(readRow(), { companyId: 'acme', userId: 'u1' }, new Date(`${day}T10:00`));
  expect(record).toMatchObject({ convertedDate: day, DefaultWarnty: end });
});

it('never counts "NoFleet" among the managers left out', () => {
  expect(splitManagers(['a'], ['NoFleet', 'a', 'b', 'c'])).toEqual({ chosen: 'a', others: 'b,c' });
});

it('sends an edited row back as it came, where nothing was changed', () => {
  const row = {
    submit: 'available',
    vin: 'acme100',
    plateNo: 'KA1',
    imeiNo: '861111111111119',
    odometer: 1200.5,
    alerts: ['a'],
    iconUrl: 'TRUCK',
    location: '12.9,77.5|Dock 4',
    mileageInit: '12-Diesel-90',
    totalEngineHours: '3:04:05:06',
    operator: '',
  };
  expect(vehicleUpdate(readRow(row), row.vin, ['a', 'b'])).toEqual({
    vin: 'acme100',
    plateNo: 'KA1',
    odometer: '1200.5',
    mileageInit: '12-Diesel-90',
    icon: 'TRUCK',
    iconUrl: 'TRUCK',
    operatorID: '0',
    checkedUser: 'a',
    uncheckedUser: 'b',
    location: '12.9,77.5|Dock 4',
    EngineHours: '00:00:00',
    totalEngineHours: '3:04:05:06',
  });
});
