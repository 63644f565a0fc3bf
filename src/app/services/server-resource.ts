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
  /** Whether `value` has been loaded from the server. Until then, it's the initial value. */
  readonly loaded: Signal<boolean>;
  readonly loading: Signal<boolean>;
  /** Whether the latest request got no usable response. */
  readonly failed: Signal<boolean>;
  reload(): void;
  /** Marks the value as stale. It stays visible, and the next `ensureFresh` reloads it. */
  markStale(): void;
  /**
   * Reloads the value unless it's fresh: loaded by the latest request, less than 30 seconds ago, and not marked as
   * stale since. If a request is already in flight, waits for that one instead. Resolves to whether the value is up to
   * date, which it isn't if loading failed or the request changed in the meantime.
   */
  ensureFresh(): Promise<boolean>;
}

/**
 * How long a loaded value counts as fresh, in milliseconds. This way, users who edit several records in a row don't
 * have to wait for a reload each time.
 */
const freshDuration = 30_000;

/**
 * Loads a value on creation, on `reload`, and whenever a signal that `buildRequest` reads changes. A signal change also
 * resets the value to `initialValue` first, so that, for example, we never show one vehicle's trips for another.
 * Responses to outdated requests are ignored.
 *
 * If `buildRequest` returns `undefined`, nothing is loaded. If `reload` fails, the previous value stays.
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
  /** Callbacks that resume the `ensureFresh` calls waiting for the request in flight. */
  let resumeCallbacks: (() => void)[] = [];
  /** Incremented whenever the request changes, so `ensureFresh` can tell if that happened while it was waiting. */
  let requestVersion = 0;

  const finishLoading = (result: 'idle' | 'failed') => {
    state.set(result);
    const callbacks = resumeCallbacks;
    resumeCallbacks = [];
    callbacks.forEach(resume => resume());
  };
  const isFresh = () => state() === 'idle' && monotonicNow() - loadedAt < freshDuration;

  /**
   * Returns `undefined` once the session has ended, because the request would contain no user, or the next session's
   * user. Also returns `undefined` once the component is destroyed.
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
    // A save may still be waiting for `ensureFresh`. Make that return `false`, so nothing is saved.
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
      // Restart a request that's in flight, because its response may predate the change that made the value stale.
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

/** Creates a `serverResource` for a list of records. */
export const listResource = <T extends object>(buildRequest: () => Request | undefined) =>
  createListResource(buildRequest, (server, request) => server.loadList<T>(request));

/** Loads the options for a choice field. If the server sends records, we pick one string from each of them. */
export const choicesResource = (buildRequest: () => Request | undefined) =>
  createListResource(buildRequest, (server, request) => server.loadChoices(request));

/** Like `choicesResource`, but takes each option from a specific `field` of the server's records. */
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

/**
 * Whether a list has loaded and is empty. `false` if it hasn't loaded yet, for example because the first request
 * failed.
 */
export const isKnownToBeEmpty = ({ loaded, value }: ServerResource<readonly unknown[]>) => loaded() && !value().length;

/** Returns a resource's value, but keeps the previous one while the next is loading, to avoid flicker. */
export const keepValueWhileLoading = <T>({ value, loading }: ServerResource<T>): Signal<T> =>
  linkedSignal<{ value: T; loading: boolean }, T>({
    source: () => ({ value: value(), loading: loading() }),
    computation: (current, previous) => (current.loading && previous ? previous.value : current.value),
  });
