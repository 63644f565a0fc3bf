import { TestBed } from '@angular/core/testing';
import { beforeEach, expect, it, vi } from 'vitest';
import { FleetChange, LiveFleet } from './live-fleet';
import { LiveRecord, Status } from './live-record';

const vehicle = (vin: string, status: Status, odometer = 0) => ({ vin, status, odometer }) as LiveRecord;
const all = (...vehicles: LiveRecord[]) => Object.fromEntries(vehicles.map(record => [record.vin, record]));

let fleet: LiveFleet;
beforeEach(() => {
  localStorage.clear();
  fleet = TestBed.inject(LiveFleet);
  fleet.accept({
    liveDatas: all(vehicle('A', 'Running', 5000), vehicle('B', 'Running'), vehicle('C', 'Stop')),
    statusCount: { Running: 9, Stop: 9, Idle: 9, Total: 27 },
  });
});

it('counts the vehicles itself and keeps the statuses that no vehicle has', () => {
  expect(fleet.counts()).toEqual({ Running: 2, Stop: 1, Idle: 0, Total: 3 });
});

it("lists the statuses in the server's order, and then those that the server left out", () => {
  fleet.accept({
    liveDatas: all(vehicle('A', 'Towed'), vehicle('B', 'Online'), vehicle('C', 'Stop')),
    statusCount: { Total: 9, Stop: 9, Running: 9 },
  });
  expect(Object.entries(fleet.counts()).join(' ')).toBe('Total,3 Stop,1 Running,0 Online,1 Towed,1');
});

it('takes one changed vehicle without touching the others', () => {
  const before = fleet.record('B');
  const changes: FleetChange[] = [];
  fleet.changes.subscribe(change => changes.push(change));

  fleet.accept({ liveDatas: all(vehicle('A', 'Idle', 750.9)), statusCount: null });

  expect(fleet.record('A')).toMatchObject({ status: 'Idle', odometer: 0.75 });
  expect(fleet.record('B')).toBe(before);
  expect(fleet.counts()).toEqual({ Running: 1, Stop: 1, Idle: 1, Total: 3 });
  expect(changes).toHaveLength(1);
  expect(changes[0].vehicle).toBe(fleet.record('A'));
});

it('ignores a vehicle that is not in the fleet, and a message without vehicles', () => {
  fleet.accept({ liveDatas: all(vehicle('X', 'Idle')) });
  fleet.accept({ statusCount: { Total: 0 } });
  expect(fleet.counts().Total).toBe(3);
});

it('leaves the screens alone while nobody looks, and lets them catch up at once', () => {
  const hidden = vi.spyOn(document, 'hidden', 'get').mockReturnValue(true);
  const changes: FleetChange[] = [];
  fleet.changes.subscribe(change => changes.push(change));
  fleet.accept({ liveDatas: all(vehicle('A', 'Idle')) });
  fleet.accept({ liveDatas: all(vehicle('B', 'Idle')) });
  expect(changes).toEqual([]);

  hidden.mockReturnValue(false);
  document.dispatchEvent(new Event('visibilitychange'));
  expect(changes).toEqual([{}]);
  expect(fleet.records().map(({ status }) => status)).toEqual(['Idle', 'Idle', 'Stop']);
});
