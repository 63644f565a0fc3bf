import { expect, it } from 'vitest';
import { toFormValue } from './vehicle-form-value';
import { splitManagers, buildVehicleUpdate } from './vehicle-records';

it('the placeholder for "no fleet manager" is never sent as a manager', () => {
  expect(splitManagers(['a'], ['NoFleet', 'a', 'b', 'c'])).toEqual({ withAccess: 'a', withoutAccess: 'b,c' });
});

it('saving a vehicle without changes sends the stored values', () => {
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
  expect(buildVehicleUpdate(toFormValue(row), row.vin, ['a', 'b'])).toEqual({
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

it('the vehicle form accepts numbers in place of strings, and managers as a string or a list', () => {
  const row = { submit: 'available', vin: 'acme100', plateNo: 'KA1', imeiNo: '861111111111119' };
  expect(toFormValue({ ...row, operator: 12, alerts: '', mileageInit: 0, engineHours: 0 })).toMatchObject({
    operator: '12',
    managers: [],
    mileage: '0',
    engineHours: '',
  });
  expect(toFormValue({ ...row, odometer: '12,500', alerts: 'asha, ravi' })).toMatchObject({
    odometer: '12500',
    managers: ['asha', 'ravi'],
  });
  expect(toFormValue({ ...row, alerts: 9876543210 }).managers).toEqual(['9876543210']);
  expect(toFormValue({ ...row, alerts: ['Acme, Ltd'] }).managers).toEqual(['Acme, Ltd']);
});

it('the vehicle form shows no reading and no manager if a dealer left them empty', () => {
  const row = { submit: 'available', vin: 'acme100', plateNo: 'KA1', imeiNo: '861111111111119' };
  expect(toFormValue({ ...row, odometer: 'true', mileageInit: 'true--', alerts: 'No Fleet' })).toMatchObject({
    odometer: '',
    mileage: '',
    managers: ['NoFleet'],
  });
});
