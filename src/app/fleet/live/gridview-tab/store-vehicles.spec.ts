import { createEnvironmentInjector, EnvironmentInjector, signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { LiveRecord } from '@app/services/live/live-record';
import { Session } from '@app/services/session/session';
import { storeVehiclesOnLeave } from './store-vehicles';

const fleet = Array.from({ length: 2000 }, (_, i) => ({ vin: String(i), status: 'Idle' }) as LiveRecord);

let grid: EnvironmentInjector;
let session: Session;
const shownVehicles = signal<LiveRecord[]>([]);

beforeEach(() => {
  localStorage.clear();
  session = TestBed.inject(Session);
  session.write('corpId', 'acme');
  shownVehicles.set(fleet.slice(0, 2));
  grid = createEnvironmentInjector([], TestBed.inject(EnvironmentInjector));
  grid.runInContext(() => storeVehiclesOnLeave({ matchingVehicles: signal(fleet), shownVehicles }));
});
afterEach(() => vi.restoreAllMocks());

it('the grid stores its vehicles when the browser tab is hidden and when the user leaves the grid', () => {
  expect(session.getData('gridData')).toBeUndefined();
  document.dispatchEvent(new Event('visibilitychange'));
  expect(session.getData('gridData')).toBeUndefined();
  vi.spyOn(document, 'hidden', 'get').mockReturnValue(true);
  document.dispatchEvent(new Event('visibilitychange'));
  expect({ ...localStorage }).toMatchObject({ maxLength: '2000', gridDataLength: '2', updateGridData: 'true' });
  expect(session.getData('gridData')).toEqual(fleet.slice(0, 2));

  shownVehicles.set(fleet);
  grid.destroy();
  expect(session.getText('gridDataLength')).toBe('2000');
  expect(session.getData('gridData')).toHaveLength(1000);

  shownVehicles.set([]);
  document.dispatchEvent(new Event('visibilitychange'));
  expect(session.getText('gridDataLength')).toBe('2000');
});

it('the grid stores no vehicles after a log-out', () => {
  session.clear();
  grid.destroy();
  expect(localStorage).toHaveLength(0);
});

it('the grid passes on its current vehicles even if the storage is full', () => {
  session.write('gridData', [fleet[9]]);
  const setItem = Storage.prototype.setItem;
  vi.spyOn(Storage.prototype, 'setItem').mockImplementation(function (this: Storage, key, text) {
    if (key === 'gridData') throw new DOMException('', 'QuotaExceededError');
    setItem.call(this, key, text);
  });
  grid.destroy();
  expect(session.getData('gridData')).toEqual(fleet.slice(0, 2));
  expect(localStorage.getItem('gridData')).toBeNull();
});
