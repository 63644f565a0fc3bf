import { expect, it } from 'vitest';
import { LiveRecord } from '@app/services/live/live-record';
import { SortKey, sortVehicles } from './sort-keys';

const fleet = [
  { vin: 'A', watchmode: 0, powerSupplyVoltage: 'ON', gsmSignalStrength: 3, timeStamp: '2026-02-03 10:00:00' },
  { vin: 'B', watchmode: '13', powerSupplyVoltage: 'OFF', timeStamp: '2026-02-03 09:00:00', warrantyExpiryDate: null },
  { vin: 'C', watchmode: 'ON', model: 'AIS1401A', gsmSignalStrength: 9, warrantyExpiryDate: '2026-03-01' },
].map(vehicle => vehicle as unknown as LiveRecord);

it.each<[SortKey, string]>([
  ['watchMode', 'BCA'],
  ['mainPower', 'CBA'],
  ['gsm', 'BCA'],
  ['transmission', 'CBA'],
  ['subscription', 'CAB'],
])('sorting by %s puts vehicles that need attention first, and keeps the order of the others', (key, vins) => {
  expect(
    sortVehicles(fleet, key)
      .map(({ vin }) => vin)
      .join(''),
  ).toBe(vins);
});
