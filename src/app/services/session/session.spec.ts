import { computed } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { beforeEach, expect, it, vi } from 'vitest';
import { Session } from './session';

let session: Session;
beforeEach(() => {
  localStorage.clear();
  session = TestBed.inject(Session);
});

it('wakes whoever reads a value, and nobody else', () => {
  const read = vi.fn(() => session.text('map'));
  const map = computed(read);
  expect(map()).toBeUndefined();
  session.write('map', 'GoogleMap');
  expect(map()).toBe('GoogleMap');
  session.write('corpId', 'acme');
  session.write('map', 'GoogleMap');
  map();
  expect(read).toHaveBeenCalledTimes(2);

  localStorage.setItem('map', 'OpenLayer');
  dispatchEvent(new StorageEvent('storage', { key: 'map', storageArea: localStorage }));
  expect(map()).toBe('OpenLayer');
  // The vehicle that another tab shows is its own matter.
  session.writeText('selectedVin', '{"vin":"A"}');
  localStorage.setItem('selectedVin', '{"vin":"B"}');
  dispatchEvent(new StorageEvent('storage', { key: 'selectedVin', storageArea: localStorage }));
  expect(session.data('selectedVin')?.vin).toBe('A');
  session.clear();
  expect(map()).toBeUndefined();
});

it('keeps for the page what the storage has no room for', () => {
  vi.spyOn(Storage.prototype, 'setItem').mockImplementationOnce(() => {
    throw new DOMException('full', 'QuotaExceededError');
  });
  session.write('mainMenu', ['Alerts']);
  expect(session.data('mainMenu')).toEqual(['Alerts']);
  expect(localStorage.getItem('mainMenu')).toBeNull();
});

it('stores a session whole, in place of the one before, or not at all', async () => {
  session.write('companySuffix', 'north');
  session.begin({ corpId: 'acme', mainMenu: '["Alerts"]', login: 'true' });
  expect({ ...localStorage }).toEqual({ corpId: 'acme', mainMenu: '["Alerts"]', login: 'true' });
  expect(session.text('companySuffix')).toBeUndefined();

  vi.spyOn(Storage.prototype, 'setItem')
    .mockImplementationOnce(() => undefined)
    .mockImplementationOnce(() => {
      throw new DOMException('full', 'QuotaExceededError');
    });
  session.begin({ login: 'true', corpId: 'globex' });
  session.write('map', 'OpenLayer');
  expect(localStorage.length).toBe(0);
  expect([session.text('corpId'), session.text('map')]).toEqual(['globex', 'OpenLayer']);

  // There is no database here to take the long part.
  session.begin({ login: 'true', staticIOData: { V1: [] } });
  await vi.waitFor(() => expect(localStorage.length).toBe(0));
  expect(session.data('staticIOData')).toEqual({ V1: [] });
});

it('leaves the storage to other tabs while its session is for this one', () => {
  session.write('companySuffix', 'north');
  session.begin({ inItPage: 'livetrack', trip: '{}' }, 'tab');
  expect([session.visitor(), session.text('companySuffix')]).toEqual(['tripLink', undefined]);
  expect({ ...localStorage }).toEqual({ companySuffix: 'north' });
});

it('knows who is there', () => {
  expect(session.visitor()).toBeUndefined();
  session.write('inItPage', 'livetrack');
  session.writeText('trip', '{}');
  expect(session.visitor()).toBe('tripLink');
  session.write('login', 'true');
  expect(session.visitor()).toBe('fleet');
  session.write('AppName', 'Parent App');
  expect(session.visitor()).toBe('parent');
  session.adminLocalStorage.dealerLoginData = {} as never;
  expect(session.visitor()).toBe('dealer');
});
