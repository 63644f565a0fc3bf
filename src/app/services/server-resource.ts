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
  /** Whether the value was loaded from the server. Otherwise it is the initial value. */
  readonly loaded: Signal<boolean>;
  readonly loading: Signal<boolean>;
  /** Whether the latest request got no usable response. */
  readonly failed: Signal<boolean>;
  reload(): void;
  /** Marks the value as stale. It stays visible, and the next `ensureFresh` reloads it. */
  markStale(): void;
  /**
   * Reloads the value, unless it was loaded within the last 30 seconds. Waits for a request that is in flight. Returns
   * whether the value is up to date: `false` if loading failed, or if the request has changed in the meantime.
   */
  ensureFresh(): Promise<boolean>;
}

/**
 * How long a loaded value counts as fresh, in milliseconds. Saves a reload for users who edit several records in a row.
 */
const freshDuration = 30_000;

/**
 * Loads a value immediately, on `reload`, and whenever a signal that `buildRequest` reads changes. Such a change resets
 * the value to `initialValue` first, so that, for example, the trips of one vehicle are never shown for another.
 * Responses to earlier requests are ignored. If `buildRequest` returns `undefined`, nothing is loaded. If `reload`
 * fails, the previous value stays.
 */
export function serverResource<T>(
  buildRequest: () => Observable<T | null> | undefined,
  initialValue: T,
): ServerResource<T> {
  assertInInjectionContext(serverResource);
  const session = inject(Session);
  const { sessionNumber } = session;
  const destroyRef = inject(DestroyRef);
  const value = signal(initialValue);
  const loaded = signal(false);
  const state = signal<'idle' | 'loading' | 'failed'>('idle');
  let pendingRequest: Subscription | undefined;
  /** When the value was loaded, as a `monotonicNow()` time; `-Infinity` if it is missing or stale. */
  let loadedAt = -Infinity;
  /** Callbacks that resume the `ensureFresh` calls that wait for the request in flight. */
  let resumeCallbacks: (() => void)[] = [];
  /** Increases whenever the request changes, so that `ensureFresh` notices a change while it waits for the response. */
  let requestVersion = 0;

  const finishLoading = (result: 'idle' | 'failed') => {
    state.set(result);
    const callbacks = resumeCallbacks;
    resumeCallbacks = [];
    callbacks.forEach(resume => resume());
  };
  const isFresh = () => state() === 'idle' && monotonicNow() - loadedAt < freshDuration;

  /**
   * Returns `undefined` once the session has ended, because the request would contain no user, or the user of the next
   * session. Also returns `undefined` once the page is destroyed.
   */
  const buildRequestIfActive = () => {
    const isActive = session.sessionNumber === sessionNumber && !destroyRef.destroyed;
    return isActive ? buildRequest() : undefined;
  };
  const load = (request: Observable<T | null> | undefined) => {
    pendingRequest?.unsubscribe();
    if (!request) return finishLoading('idle');
    state.set('loading');
    pendingRequest = request.subscribe(response => {
      if (response === null) return finishLoading('failed');
      value.set(response);
      loaded.set(true);
      loadedAt = monotonicNow();
      finishLoading('idle');
    });
  };
  const reload = () => load(buildRequestIfActive());

  effect(() => {
    const request = buildRequestIfActive();
    value.set(initialValue);
    loaded.set(false);
    loadedAt = -Infinity;
    requestVersion++;
    load(request);
  });
  destroyRef.onDestroy(() => {
    pendingRequest?.unsubscribe();
    // A save may be waiting in `ensureFresh`, which returns `false` then, so that nothing is saved.
    loadedAt = -Infinity;
    finishLoading('idle');
  });

  return {
    value: value.asReadonly(),
    loaded: loaded.asReadonly(),
    loading: computed(() => state() === 'loading'),
    failed: computed(() => state() === 'failed'),
    reload,
    markStale() {
      loadedAt = -Infinity;
      // Repeat a request in flight, because its response may contain the data from before the change.
      if (state() === 'loading') reload();
    },
    async ensureFresh() {
      if (isFresh()) return true;
      const versionBefore = requestVersion;
      const loadingFinished = new Promise<void>(resolve => resumeCallbacks.push(resolve));
      if (state() !== 'loading') reload();
      await loadingFinished;
      return isFresh() && requestVersion === versionBefore;
    },
  };
}

/** Loads a list of records and keeps it up to date, like `serverResource`. */
export const listResource = <T extends object>(buildRequest: () => Request | undefined) =>
  createListResource(buildRequest, (server, request) => server.loadList<T>(request));

/** Loads the options for a choice field. If the server sends records, we pick one string from each of them. */
export const choicesResource = (buildRequest: () => Request | undefined) =>
  createListResource(buildRequest, (server, request) => server.loadChoices(request));

/** Loads a list of choices that are ids or numbers. `field` is their key in the records. */
export const choicesByKeyResource = (buildRequest: () => Request | undefined, field: string) =>
  createListResource(buildRequest, (server, request) => server.loadChoicesByKey(request, field));

function createListResource<T>(
  buildRequest: () => Request | undefined,
  load: (server: Server, request: Request) => Observable<T[] | null>,
) {
  const server = inject(Server);
  return serverResource<T[]>(() => {
    const request = buildRequest();
    return request ? load(server, request) : undefined;
  }, []);
}

/** Returns a resource whose value is derived from another one's, for example a list inside a record. */
export const mapResource = <T, Part>(
  resource: ServerResource<T>,
  selectPart: (value: T) => Part,
): ServerResource<Part> => ({
  ...resource,
  value: computed(() => selectPart(resource.value())),
});

/** Whether a list has loaded and is empty. `false` while the list is loading, and if loading has failed. */
export const isKnownToBeEmpty = ({ loaded, value }: ServerResource<readonly unknown[]>) => loaded() && !value().length;

/** Returns the value of a resource. While the next value is loading, the previous one stays, which avoids flicker. */
export const keepValueWhileLoading = <T>({ value, loading }: ServerResource<T>): Signal<T> =>
  linkedSignal<{ value: T; loading: boolean }, T>({
    source: () => ({ value: value(), loading: loading() }),
    computation: (current, previous) => (current.loading && previous ? previous.value : current.value),
  });
