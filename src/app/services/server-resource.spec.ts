import { signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { of, Subject } from 'rxjs';
import { expect, it, vi } from 'vitest';
import { serverResource, keepValueWhileLoading } from './server-resource';
import { Session } from './session/session';

it('a resource is cleared when its request changes, unless the value is kept while loading', () => {
  const responses: Record<string, Subject<string | null>> = { A: new Subject(), B: new Subject(), C: new Subject() };
  const vin = signal('A');
  const { resource, keptValue } = TestBed.runInInjectionContext(() => {
    const resource = serverResource(() => responses[vin()], '');
    return { resource, keptValue: keepValueWhileLoading(resource) };
  });
  const readValues = () => {
    TestBed.tick();
    return [resource.value(), keptValue()];
  };

  readValues();
  responses['A'].next('a');
  expect(readValues()).toEqual(['a', 'a']);
  vin.set('B');
  expect(readValues()).toEqual(['', 'a']);
  responses['B'].next('b');
  responses['A'].next('late');
  expect(readValues()).toEqual(['b', 'b']);
  vin.set('C');
  readValues();
  responses['C'].next(null);
  expect(readValues()).toEqual(['', '']);
});

it('a resource sends nothing after its session has ended', () => {
  const session = TestBed.inject(Session);
  const request = vi.fn(() => of(session.getText('corpId')!));
  const { reload } = TestBed.runInInjectionContext(() => serverResource(request, ''));
  TestBed.tick();
  session.begin({ corpId: 'globex' });
  TestBed.tick();
  // A popup that closes along with its page may still call `reload`.
  reload();
  expect(request).toHaveBeenCalledTimes(1);
});

it('a response that was requested before the value became stale is not used', async () => {
  const responses = [new Subject<string>(), new Subject<string>()];
  const request = vi.fn(() => responses[request.mock.calls.length - 1]);
  const resource = TestBed.runInInjectionContext(() => serverResource(request, ''));
  TestBed.tick();
  resource.markStale();
  const refreshing = resource.ensureFresh();
  responses[0].next('before the change');
  responses[1].next('after the change');
  expect([await refreshing, resource.value()]).toEqual([true, 'after the change']);
  expect(request).toHaveBeenCalledTimes(2);
});

it('ensureFresh reloads values older than 30 seconds, and returns whether that succeeded', async () => {
  vi.useFakeTimers();
  const vin = signal('A');
  let response = new Subject<string | null>();
  const sendRequest = vi.fn((_vin: string) => (response = new Subject()));
  const resource = TestBed.runInInjectionContext(() => serverResource(() => sendRequest(vin()), ''));
  TestBed.tick();
  response.next('old');
  expect(await resource.ensureFresh()).toBe(true);
  expect(sendRequest).toHaveBeenCalledTimes(1);
  // For example, the value becomes stale when the server refuses a change. Both `ensureFresh` calls wait for the same
  // request.
  resource.markStale();
  const refreshes = [resource.ensureFresh(), resource.ensureFresh()];
  response.next('old');
  expect(await Promise.all(refreshes)).toEqual([true, true]);
  expect(sendRequest).toHaveBeenCalledTimes(2);

  /**
   * Calls `ensureFresh` when the value is outdated, and triggers an event while the request is in flight. Returns the
   * result and the value afterwards.
   */
  const refreshDuring = async (triggerEvent: () => void) => {
    vi.advanceTimersByTime(31_000);
    const refresh = resource.ensureFresh();
    triggerEvent();
    return [await refresh, resource.value()];
  };
  expect(await refreshDuring(() => response.next(null))).toEqual([false, 'old']);
  expect(await refreshDuring(() => response.next('new'))).toEqual([true, 'new']);
  const selectOtherVehicle = () => {
    vin.set('B');
    TestBed.tick();
    response.next('other');
  };
  expect(await refreshDuring(selectOtherVehicle)).toEqual([false, 'other']);
  // The user may leave the page while a save is waiting for the latest value.
  expect(await refreshDuring(() => TestBed.resetTestingModule())).toEqual([false, 'other']);
  vi.useRealTimers();
});
