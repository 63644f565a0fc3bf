import {
  assertInInjectionContext,
  computed,
  DestroyRef,
  effect,
  inject,
  linkedSignal,
  signal,
  Signal,
} from '@angular/core';
import { Observable, Subscription } from 'rxjs';
import { Request } from './server/request';
import { Server } from './server/server';
import { Session } from './session/session';
import { monotonicNow } from './monotonic-clock';

export interface ServerResource<T> {
  readonly value: Signal<T>;
  /** Whether the value is an answer, and not just what stands in for one. */
  readonly loaded: Signal<boolean>;
  readonly loading: Signal<boolean>;
  /** Whether the newest request brought no answer. */
  readonly failed: Signal<boolean>;
  reload(): void;
  /** Counts the value as old. It stays until somebody needs it as it is then. */
  markStale(): void;
  /**
   * Loads the value again, unless it came within the last half minute or is on its way. Tells whether it is as the server
   * has it now; it isn't when something else has been asked for meanwhile.
   */
  ensureFresh(): Promise<boolean>;
}

/** People who change one record after another wait for nothing. */
const staysNew = 30_000;

/**
 * What a request answers, kept up to date: it is sent at once, again with `reload`, and whenever a signal that the
 * request reads changes. Then the former value goes, so that the choices under one parent never show under
 * another, and only the newest answer counts. No request, no value. A reload that fails leaves the value as it was.
 */
export function serverResource<T>(request: () => Observable<T | null> | undefined, none: T): ServerResource<T> {
  assertInInjectionContext(serverResource);
  const session = inject(Session);
  const { sessionNumber } = session;
  const place = inject(DestroyRef);
  const value = signal(none);
  const known = signal(false);
  const state = signal<'idle' | 'loading' | 'failed'>('idle');
  let pending: Subscription | undefined;
  /** When the value came. */
  let cameAt = -Infinity;
  let waiting: (() => void)[] = [];
  let questions = 0;

  const settle = (now: 'idle' | 'failed') => {
    state.set(now);
    const settled = waiting;
    waiting = [];
    settled.forEach(goOn => goOn());
  };
  const isNew = () => state() === 'idle' && monotonicNow() - cameAt < staysNew;

  /** What a page of an ended session asks for would name nobody, or the next company. One that was left shows nothing. */
  const ask = () => (session.sessionNumber === sessionNumber && !place.destroyed ? request() : undefined);
  const send = (answer: Observable<T | null> | undefined) => {
    pending?.unsubscribe();
    if (!answer) return settle('idle');
    state.set('loading');
    pending = answer.subscribe(received => {
      if (received !== null) {
        value.set(received);
        known.set(true);
        cameAt = monotonicNow();
      }
      settle(received === null ? 'failed' : 'idle');
    });
  };
  const reload = () => send(ask());

  effect(() => {
    const answer = ask();
    value.set(none);
    known.set(false);
    cameAt = -Infinity;
    questions++;
    send(answer);
  });
  place.onDestroy(() => {
    pending?.unsubscribe();
    // What is being saved may wait for it, and goes no further.
    cameAt = -Infinity;
    settle('idle');
  });

  return {
    value: value.asReadonly(),
    loaded: known.asReadonly(),
    loading: computed(() => state() === 'loading'),
    failed: computed(() => state() === 'failed'),
    reload,
    markStale: () => void (cameAt = -Infinity),
    async ensureFresh() {
      if (isNew()) return true;
      const question = questions;
      const settled = new Promise<void>(goOn => waiting.push(goOn));
      if (state() !== 'loading') reload();
      await settled;
      return isNew() && question === questions;
    },
  };
}

/** The records that a request answers with, kept up to date. */
export const listResource = <T extends object>(request: () => Request | undefined) =>
  latestList(request, (server, asked) => server.list<T>(asked));

/** The same for words. */
export const choicesResource = (request: () => Request | undefined) =>
  latestList(request, (server, asked) => server.choices(asked));

/** The same for ids and numbers, which records have in `field`. */
export const choicesByKeyResource = (request: () => Request | undefined, field: string) =>
  latestList(request, (server, asked) => server.choicesByKey(asked, field));

function latestList<T>(
  request: () => Request | undefined,
  ask: (server: Server, asked: Request) => Observable<T[] | null>,
) {
  const server = inject(Server);
  return serverResource<T[]>(() => {
    const asked = request();
    return asked && ask(server, asked);
  }, []);
}

/** Shows a part of an answer as an answer of its own, say the list that a record holds. */
export const mapResource = <T, Part>(answer: ServerResource<T>, part: (value: T) => Part): ServerResource<Part> => ({
  ...answer,
  value: computed(() => part(answer.value())),
});

/** Whether there is something to choose. What did not load may have it. */
export const mayHaveChoices = ({ loaded, value }: ServerResource<readonly unknown[]>) => !loaded() || !!value().length;

/** For what would flicker: the former value stays while the next one is loading. */
export const keepValueWhileLoading = <T>({ value, loading }: ServerResource<T>): Signal<T> =>
  linkedSignal<{ value: T; loading: boolean }, T>({
    source: () => ({ value: value(), loading: loading() }),
    computation: (now, before) => (now.loading && before ? before.value : now.value),
  });
