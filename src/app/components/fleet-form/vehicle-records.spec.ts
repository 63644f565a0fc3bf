import { expect, it } from 'vitest';
import { readRow } from './vehicle-entry';
import { splitManagers, vehicleUpdate } from './vehicle-records';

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

it('reads numbers where others write texts, and nobody in an empty text', () => {
  const row = { submit: 'available', vin: 'acme100', plateNo: 'KA1', imeiNo: '861111111111119' };
  expect(readRow({ ...row, operator: 12, alerts: '', mileageInit: 0, engineHours: 0 })).toMatchObject({
    operator: '12',
    managers: [],
    mileage: '0',
    engineHours: '',
  });
  expect(readRow({ ...row, odometer: '12,500', alerts: 'asha, ravi' })).toMatchObject({
    odometer: '12500',
    managers: ['asha', 'ravi'],
  });
  expect(readRow({ ...row, alerts: 9876543210 }).managers).toEqual(['9876543210']);
  expect(readRow({ ...row, alerts: ['Acme, Ltd'] }).managers).toEqual(['Acme, Ltd']);
});

it('finds no readings and no manager in what dealers’ forms have sent', () => {
  const row = { submit: 'available', vin: 'acme100', plateNo: 'KA1', imeiNo: '861111111111119' };
  expect(readRow({ ...row, odometer: 'true', mileageInit: 'true--', alerts: 'No Fleet' })).toMatchObject({
    odometer: '',
    mileage: '',
    managers: ['NoFleet'],
  });
});
