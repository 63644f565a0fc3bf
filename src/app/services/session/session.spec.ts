import { computed } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { beforeEach, expect, it, vi } from 'vitest';
import { Session } from './session';

let session: Session;
beforeEach(() => {
  localStorage.clear();
  session = TestBed.inject(Session);
});

it('a change of a session value only notifies readers of that value', () => {
  const read = vi.fn(() => session.getText('map'));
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
  // Each tab has its own selected vehicle, so changes in another tab are ignored.
  session.writeText('selectedVin', '{"vin":"A"}');
  localStorage.setItem('selectedVin', '{"vin":"B"}');
  dispatchEvent(new StorageEvent('storage', { key: 'selectedVin', storageArea: localStorage }));
  expect(session.getData('selectedVin')?.vin).toBe('A');
  session.clear();
  expect(map()).toBeUndefined();
});

it('session values that exceed the storage stay available until the page closes', () => {
  vi.spyOn(Storage.prototype, 'setItem').mockImplementationOnce(() => {
    throw new DOMException('full', 'QuotaExceededError');
  });
  session.write('mainMenu', ['Alerts']);
  expect(session.getData('mainMenu')).toEqual(['Alerts']);
  expect(localStorage.getItem('mainMenu')).toBeNull();
});

it('a session is stored completely or not at all, and replaces the previous one', async () => {
  session.write('companySuffix', 'north');
  session.begin({ corpId: 'acme', mainMenu: '["Alerts"]', login: 'true' });
  expect({ ...localStorage }).toEqual({ corpId: 'acme', mainMenu: '["Alerts"]', login: 'true' });
  expect(session.getText('companySuffix')).toBeUndefined();

  vi.spyOn(Storage.prototype, 'setItem')
    .mockImplementationOnce(() => undefined)
    .mockImplementationOnce(() => {
      throw new DOMException('full', 'QuotaExceededError');
    });
  session.begin({ login: 'true', corpId: 'globex' });
  session.write('map', 'OpenLayer');
  expect(localStorage.length).toBe(0);
  expect([session.getText('corpId'), session.getText('map')]).toEqual(['globex', 'OpenLayer']);

  // There's no database in this test, so `staticIOData` can't be saved. The rest of the session must not be stored
  // either.
  session.begin({ login: 'true', staticIOData: { V1: [] } });
  await vi.waitFor(() => expect(localStorage.length).toBe(0));
  expect(session.getData('staticIOData')).toEqual({ V1: [] });
});

it("a session of a single tab doesn't change the storage", () => {
  session.write('companySuffix', 'north');
  session.begin({ inItPage: 'livetrack', trip: '{}' }, 'tab');
  expect([session.visitor(), session.getText('companySuffix')]).toEqual(['tripLink', undefined]);
  expect({ ...localStorage }).toEqual({ companySuffix: 'north' });
});

it('the session recognizes the kind of visitor', () => {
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
