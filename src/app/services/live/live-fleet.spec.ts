import { TestBed } from '@angular/core/testing';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { formatTime } from '../dates';
import { Session } from '../session/session';
import { LiveFleet } from './live-fleet';
import { LiveRecord, Status } from './live-record';

const createVehicle = (vin: string, status: Status, odometer = 0) => ({ vin, status, odometer }) as LiveRecord;
const toLiveData = (...vehicles: LiveRecord[]) => Object.fromEntries(vehicles.map(record => [record.vin, record]));

let fleet: LiveFleet;
beforeEach(() => {
  vi.useFakeTimers();
  localStorage.clear();
  fleet = TestBed.inject(LiveFleet);
  fleet.applyMessage({
    liveDatas: toLiveData(
      createVehicle('A', 'Running', 5000),
      createVehicle('B', 'Running'),
      createVehicle('C', 'Stop'),
    ),
    statusCount: { Running: 9, Stop: 9, Idle: 9, Total: 27 },
  });
});

afterEach(() => vi.useRealTimers());

it('the live fleet counts its vehicles, and keeps statuses without vehicles', () => {
  expect(fleet.counts()).toEqual({ Running: 2, Stop: 1, Idle: 0, Total: 3 });
});

it("the counts are in the server's order of statuses, followed by statuses that the server left out", () => {
  fleet.applyMessage({
    liveDatas: toLiveData(createVehicle('A', 'Towed'), createVehicle('B', 'Online'), createVehicle('C', 'Stop')),
    statusCount: { Total: 9, Stop: 9, Running: 9 },
  });
  expect(Object.entries(fleet.counts()).join(' ')).toBe('Total,3 Stop,1 Running,0 Online,1 Towed,1');
});

it("a message about one vehicle doesn't change the others", () => {
  const previousRecord = fleet.getRecord('B');
  fleet.applyMessage({ liveDatas: toLiveData(createVehicle('A', 'Idle', 750.9)), statusCount: null });
  vi.runAllTimers();

  expect(fleet.getRecord('A')).toMatchObject({ status: 'Idle', odometer: 0.75 });
  expect(fleet.getRecord('B')).toBe(previousRecord);
  expect(fleet.counts()).toEqual({ Running: 1, Stop: 1, Idle: 1, Total: 3 });
});

it('empty values become undefined, and vehicles without a status only count towards the total', () => {
  const emptyValues = { status: null, icon: null, longitude: '', timeDifference: '' };
  fleet.applyMessage({
    liveDatas: toLiveData({ ...createVehicle('A', 'Idle'), ...emptyValues, latitude: '11.022168' } as never),
  });
  vi.runAllTimers();
  expect(fleet.getRecord('A')).toMatchObject({
    status: undefined,
    icon: undefined,
    latitude: 11.022168,
    longitude: undefined,
    timeDifference: undefined,
  });
  expect(fleet.counts()).toEqual({ Running: 1, Stop: 1, Idle: 0, Total: 3 });
});

it('an address stays until the vehicle moves away, and late addresses are ignored', () => {
  const createVehicleAt = (vin: string, latitude: number) => ({
    ...createVehicle(vin, 'Stop'),
    latitude,
    longitude: 77,
  });
  const statusCount = { Total: 2 };
  fleet.applyMessage({ liveDatas: toLiveData(createVehicleAt('A', 12), createVehicleAt('B', 12)), statusCount });
  const previousRecords = fleet.records();
  const getAddresses = () => ['A', 'B'].map(vin => fleet.getRecord(vin)?.location);
  for (const vehicle of previousRecords) fleet.setAddress(vehicle, 'Mill Road');
  fleet.applyMessage({ liveDatas: toLiveData(createVehicleAt('A', 12.0001), createVehicleAt('B', 13)), statusCount });
  expect(getAddresses()).toEqual(['Mill Road', undefined]);
  for (const vehicle of previousRecords) fleet.setAddress(vehicle, 'Mill Lane');
  expect(getAddresses()).toEqual(['Mill Lane', undefined]);
  // A slow vehicle moves less than 100 metres between two reports, but still leaves its address behind.
  for (const latitude of [12.0007, 12.0014])
    fleet.applyMessage({ liveDatas: toLiveData(createVehicleAt('A', latitude)) });
  expect(getAddresses()).toEqual([undefined, undefined]);

  TestBed.inject(Session).write('cacheAddress', { A: 'Depot' });
  fleet.applyMessage({ liveDatas: toLiveData(createVehicleAt('A', 12)), statusCount });
  fleet.applyMessage({ liveDatas: toLiveData(createVehicleAt('A', 12.0001)) });
  expect(fleet.getRecord('A')?.location).toBe('Depot');
});

it('messages with an unknown vehicle, an empty record or no vehicles are ignored', () => {
  fleet.applyMessage({ liveDatas: toLiveData(createVehicle('X', 'Idle')) });
  fleet.applyMessage({ liveDatas: { A: null } });
  fleet.applyMessage({
    liveDatas: {
      D: '' as never,
      ...toLiveData(createVehicle('A', 'Idle'), createVehicle('B', 'Idle'), createVehicle('C', 'Idle')),
      E: null,
    },
    statusCount: {},
  });
  fleet.applyMessage({ statusCount: { Total: 0 } });
  vi.runAllTimers();
  expect(fleet.counts().Total).toBe(3);
});

it("messages without vehicles of the fleet don't delay the next request", () => {
  fleet.clear();
  fleet.applyMessage({ liveDatas: toLiveData(createVehicle('A', 'Idle')) });
  expect(fleet.lastMessageAt).toBe(0);
});

it.each([
  ['2026-03-05 11:20:00', undefined, '12:00:00'],
  ['2026-03-05 13:30:00', undefined, '13:30:00'],
  ['2026-03-05 13:30:00', '05-03-2026 13:30:20', '13:30:20'],
  ['2080-01-06 00:00:00', '05-03-2026 13:30:20', '13:30:20'],
  [undefined, 'unknown', '12:00:00'],
])('at noon, a vehicle that has reported the times %s and %s has the time %s', (timeStamp, lastUpdDate, time) => {
  vi.setSystemTime('2026-03-05T12:00:00');
  fleet.applyMessage({
    liveDatas: toLiveData({ ...createVehicle('A', 'Running'), timeStamp, lastUpdDate } as LiveRecord),
  });
  expect(['A', 'B', undefined].map(vin => formatTime(fleet.getVehicleTime(vin)))).toEqual([
    time,
    '12:00:00',
    '12:00:00',
  ]);
});

it('the live fleet updates screens a few times a second, and never in the background', () => {
  const getStatuses = () =>
    fleet
      .records()
      .map(({ status }) => status)
      .join(' ');
  getStatuses();
  for (const vin of ['A', 'B']) fleet.applyMessage({ liveDatas: toLiveData(createVehicle(vin, 'Idle')) });
  expect(getStatuses()).toBe('Running Running Stop');
  vi.advanceTimersByTime(250);
  expect(getStatuses()).toBe('Idle Idle Stop');

  const hidden = vi.spyOn(document, 'hidden', 'get').mockReturnValue(true);
  fleet.applyMessage({ liveDatas: toLiveData(createVehicle('C', 'Towed')) });
  vi.advanceTimersByTime(1000);
  expect(getStatuses()).toBe('Idle Idle Stop');
  hidden.mockReturnValue(false);
  document.dispatchEvent(new Event('visibilitychange'));
  expect(getStatuses()).toBe('Idle Idle Towed');
});

it('changes made in the app are shown immediately', () => {
  expect(fleet.records()[0].status).toBe('Running');
  fleet.updateVehicle('A', { status: 'Idle' });
  expect(fleet.records()[0].status).toBe('Idle');
});
