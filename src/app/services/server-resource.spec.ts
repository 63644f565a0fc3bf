import { signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { of, Subject } from 'rxjs';
import { expect, it, vi } from 'vitest';
import { serverResource, keepValueWhileLoading } from './server-resource';
import { Session } from './session/session';

it('a resource is cleared when its request changes, unless the value is kept while loading', () => {
  const answers: Record<string, Subject<string | null>> = { A: new Subject(), B: new Subject(), C: new Subject() };
  const vin = signal('A');
  const [quick, calm] = TestBed.runInInjectionContext(() => {
    const quick = serverResource(() => answers[vin()], '');
    return [quick.value, keepValueWhileLoading(quick)];
  });
  const shown = () => (TestBed.tick(), [quick(), calm()]);

  shown();
  answers['A'].next('a');
  expect(shown()).toEqual(['a', 'a']);
  vin.set('B');
  expect(shown()).toEqual(['', 'a']);
  answers['A'].next('late');
  answers['B'].next('b');
  expect(shown()).toEqual(['b', 'b']);
  vin.set('C');
  shown();
  answers['C'].next(null);
  expect(shown()).toEqual(['', '']);
});

it('a resource sends nothing after its session has ended', () => {
  const session = TestBed.inject(Session);
  const request = vi.fn(() => of(session.getText('corpId')!));
  const { reload } = TestBed.runInInjectionContext(() => serverResource(request, ''));
  TestBed.tick();
  session.begin({ corpId: 'globex' });
  TestBed.tick();
  // A popup may still call this when it closes together with its page.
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
  let answers = new Subject<string | null>();
  const request = vi.fn((_vin: string) => (answers = new Subject()));
  const value = TestBed.runInInjectionContext(() => serverResource(() => request(vin()), ''));
  TestBed.tick();
  answers.next('old');
  expect(await value.ensureFresh()).toBe(true);
  expect(request).toHaveBeenCalledTimes(1);
  // A refusal marks the value as stale. Both calls wait for the same request.
  value.markStale();
  const tries = [value.ensureFresh(), value.ensureFresh()];
  answers.next('old');
  expect(await Promise.all(tries)).toEqual([true, true]);
  expect(request).toHaveBeenCalledTimes(2);

  const renewed = async (answer: () => void) => {
    vi.advanceTimersByTime(31_000);
    const isNew = value.ensureFresh();
    answer();
    return [await isNew, value.value()];
  };
  expect(await renewed(() => answers.next(null))).toEqual([false, 'old']);
  expect(await renewed(() => answers.next('new'))).toEqual([true, 'new']);
  const another = () => {
    vin.set('B');
    TestBed.tick();
    answers.next('other');
  };
  expect(await renewed(another)).toEqual([false, 'other']);
  // The user may leave the page while a save waits for the value.
  expect(await renewed(() => TestBed.resetTestingModule())).toEqual([false, 'other']);
  vi.useRealTimers();
});
