import { computed, effect, inject, signal, Signal, untracked, WritableSignal } from '@angular/core';
import { ActivatedRoute, Params, Router } from '@angular/router';
import { map, Observable } from 'rxjs';
import { Dialogs } from '@app/services/dialogs';
import { ServerResource, serverResource } from '@app/services/server-resource';
import { htmlToText } from '@app/services/html-to-text';
import { Request } from '@app/services/server/request';
import { isDataRecord } from '@app/services/server/response-meaning';
import { isRecordList, logUnexpectedResponse, noData, Reply, Server, parseResponse } from '@app/services/server/server';
import { Session } from '@app/services/session/session';
import { onNewDay } from '@app/services/today';

type Entries<K extends string> = Readonly<Record<K, string>>;

export interface SearchField<K extends string = string> {
  label: string | (() => string);
  /** Input type. Plain text by default. We strip all whitespace from numbers and IDs. */
  kind?: 'number' | 'id' | 'day';
  /** Whether to keep the whitespace inside an ID. Company IDs may contain spaces. */
  mayContainSpaces?: () => boolean;
  /** The latest date that the user can pick. */
  max?: () => string;
  required?: boolean;
  /** Initial value. The "Clear" button resets the field to it. */
  defaultValue?: () => string;
  /**
   * Turns the field into a choice field. The choices are reloaded whenever an entry that this function reads changes.
   */
  choices?: (entries: Entries<K>) => Observable<readonly string[] | null>;
  /** Name of a field that the user has to fill in before this one. Whenever that field changes, this one is cleared. */
  dependsOn?: K;
}

export interface SearchOptions<T, K extends string> {
  /** Search fields by name, in display order. A plain string is short for a text field with that label. */
  fields?: Record<K, string | SearchField<K>>;
  request: (entries: Entries<K>) => Request;
  /** Builds the request for the full list, which we show until the user searches, and again after "Clear". */
  fullListRequest?: () => Request;
  /** Returns an error message if the search can't be sent. Missing required entries are checked separately. */
  validate?: (entries: Entries<K>) => string | false | undefined;
  /** Message to show when a search finds nothing. By default, the list just shows its usual text for an empty list. */
  nothingFoundMessage?: string | ((entries: Entries<K>) => string);
  /**
   * When to remove the rows of the previous search:
   *
   * - By default, when the next usable response arrives, even if it only leads to a message.
   * - `resultsFound`: when the next list of rows arrives. If a search only leads to a message, the old rows stay.
   * - `searchStarts`: when another search starts, or when the user changes a field with choices.
   */
  keepRowsUntil?: 'searchStarts' | 'resultsFound';
  /**
   * Searches as soon as an entry changes, provided that all required fields are filled in. Hides the "Search" button,
   * and implies `keepRowsUntil: 'searchStarts'`.
   */
  searchOnChange?: boolean;
  /**
   * Stores the search in the URL's query parameters, so that links can open the page with a search and the back button
   * restores it. History entries from before a reload or a new login open the page without a search.
   */
  keepInUrl?: true;
  /**
   * Extracts the rows from a response. By default, the response itself has to be a list of records. Returns an empty
   * list if nothing was found, or `undefined` for a refusal or an unexpected response.
   */
  parseRows?: (response: unknown, sentEntries: Partial<Entries<K>>) => readonly T[] | undefined;
  /**
   * Whether a response that contains a message still counts as a success. By default, a message means that the server
   * has refused the search.
   */
  isSuccess?: (response: unknown) => boolean;
  showMessageAs?: 'alert' | 'toast';
  /**
   * Which responses to a search clear the fields. By default, none do. `refusal` also covers searches that end with the
   * `nothingFoundMessage`.
   */
  clearFieldsAfter?: 'anyResponse' | 'refusal';
}

/** What `app-search` needs to render a field. */
interface FieldState extends Pick<SearchField, 'kind' | 'mayContainSpaces' | 'max' | 'required'> {
  name: string;
  label: () => string;
  value: Signal<string>;
  choices?: ServerResource<readonly string[]>;
  /**
   * A field that depends on another one stays hidden until it has choices to offer, or until loading them has failed.
   */
  isVisible: Signal<boolean>;
}

/**
 * A list that the user can search. Its value is the full list or the search results. `loaded` is `false` if there is
 * neither, for example after the server has refused a search.
 */
export interface SearchResource<T, K extends string = string> extends ServerResource<readonly T[]> {
  readonly fields: readonly FieldState[];
  readonly searchOnChange: boolean;
  readonly entries: Entries<K>;
  /**
   * The entries that produced the current search results. `undefined` for the full list, and while nothing is loaded.
   */
  readonly sentEntries: Signal<Entries<K> | undefined>;
  /** Whether the current rows are search results, as opposed to the full list. */
  readonly isSearchResult: Signal<boolean>;
  /**
   * Whether the last usable response led to a message instead of rows: a refusal or the `nothingFoundMessage`. The
   * previous rows may still be shown.
   */
  readonly foundNothing: Signal<boolean>;
  setEntry(name: K, value: string): void;
  /** Searches with the current entries. */
  search(): void;
  /** Goes back to the full list. If there is no `fullListRequest`, removes the rows. Keeps the entries. */
  showFullList(): void;
  /** Like `showFullList`, but also resets the fields to their default values. */
  clear(): void;
}

/** What to load: a search, or the full list if there is no `request`. */
interface Query<K extends string> {
  request?: Request;
  nothingFoundMessage?: string;
  sentEntries?: Entries<K>;
}

/**
 * Creates a list that the user can search. Use `app-search` to render the search fields.
 *
 * By default, a search counts as refused if the server responds with plain text other than "No Data", or with a
 * `message` in a record or in the first row. We then show that message to the user.
 *
 * `reload` repeats the latest request. If that only led to a message, `reload` refreshes the rows that are still shown
 * instead. If there are none, it loads the full list, provided that there is a `fullListRequest`.
 */
export function searchResource<T extends object, K extends string = never>(
  options: SearchOptions<T, K>,
): SearchResource<T, K> {
  const {
    request,
    fullListRequest,
    validate,
    nothingFoundMessage,
    keepRowsUntil,
    searchOnChange = false,
    keepInUrl,
    showMessageAs,
    clearFieldsAfter,
    isSuccess,
    parseRows = response => (isRecordList<T>(response) ? response : undefined),
  } = options;
  // With `searchOnChange`, leftover rows would look like results for the new choice.
  const removesRowsAtOnce = searchOnChange || keepRowsUntil === 'searchStarts';
  const dialogs = inject(Dialogs);
  const server = inject(Server);
  const { fields, entries, changeEntry, resetEntries, hasUserEntries } = createSearchFields(options.fields);

  const latestQuery = signal<Query<K>>({});
  const result = signal<{ rows: readonly T[]; query: Query<K> } | undefined>(undefined);
  const foundNothing = signal(false);
  /**
   * What `reload` requests: usually the latest query. If that only led to a message, it's the query behind the current
   * rows, or the full list if there are no rows.
   */
  let queryToLoad = latestQuery();

  const runQuery = (query: Query<K>) => {
    queryToLoad = query;
    latestQuery.set(query);
  };
  const showMessage = (text: string) => {
    if (showMessageAs === 'toast') void dialogs.presentToast(text, 'error');
    else void dialogs.showAlert(text, 'error');
  };

  const readRows = ({ value }: Reply, { sentEntries }: Query<K>) =>
    value === undefined ? undefined : parseResponse(value, response => parseRows(response, sentEntries ?? {}));

  /** Returns the message to show instead of rows, if any: the server's refusal or the `nothingFoundMessage`. */
  const findProblem = (reply: Reply, query: Query<K>, rows?: readonly T[]) => {
    // Servers may send "No Data" in place of an empty list, which isn't a refusal.
    const isEmptyList = !!rows && reply.isUsable && reply.text === noData;
    const isRefused = reply.isUsable && !!reply.text && !isSuccess?.(reply.value) && !isEmptyList;
    if (isRefused) return reply.text;
    return rows?.length === 0 ? query.nothingFoundMessage : undefined;
  };

  /** Shows a message instead of new rows. Returns 'failed' if all the user can do is try again. */
  const showProblem = (problem: string, { sentEntries }: Query<K>) => {
    if (keepRowsUntil !== 'resultsFound') result.set(undefined);
    // From here on, `reload` shouldn't repeat this search. It should refresh the rows that are still shown, or else
    // load the full list.
    queryToLoad = result()?.query ?? {};
    showMessage(htmlToText(problem));
    // If the server refuses the full list, there are no entries to correct, so the user can only try again.
    const isFullListRefused = !sentEntries && !result();
    return isFullListRefused ? 'failed' : 'shown';
  };

  /** Shows the rows or a message. Returns 'failed' if the list should offer "Try again". */
  const showReply = (reply: Reply, query: Query<K>): 'shown' | 'failed' => {
    const rows = readRows(reply, query);
    const problem = findProblem(reply, query, rows);
    if (!problem && !rows) return 'failed';

    const clearsFields = clearFieldsAfter === 'anyResponse' || (clearFieldsAfter === 'refusal' && !!problem);
    if (query.sentEntries && clearsFields) resetEntries(query.sentEntries);
    foundNothing.set(!!problem);
    if (problem) return showProblem(problem, query);
    result.set({ rows: rows!, query });
    return 'shown';
  };

  const resource = serverResource(() => {
    // Read this signal so that the resource reloads on every new query. `queryToLoad` isn't a signal.
    latestQuery();
    const query = queryToLoad;
    const queryRequest = query.request ?? fullListRequest?.();
    if (!queryRequest) return undefined;
    // Emitting `null` marks the resource as failed.
    return server.send(queryRequest).pipe(
      map(reply => {
        const hasFailed = showReply(reply, query) === 'failed';
        const expected = options.parseRows ? undefined : 'a list of records';
        if (hasFailed && reply.value !== undefined)
          logUnexpectedResponse(queryRequest, reply.value, expected, isDataRecord);
        return hasFailed ? null : true;
      }),
    );
  }, false);

  // When a new day starts, update default dates, unless the user has already started using the search.
  onNewDay(() => {
    const isInUse = hasUserEntries() || !!latestQuery().sentEntries;
    if (!isInUse) resetEntries();
  });

  const showFullList = () => {
    if (!fullListRequest || removesRowsAtOnce) result.set(undefined);
    runQuery({});
  };
  const search = () => {
    const problem = validate?.(entries);
    if (problem) return showMessage(problem);
    if (removesRowsAtOnce) result.set(undefined);
    runQuery({
      request: request(entries),
      nothingFoundMessage:
        typeof nothingFoundMessage === 'function' ? nothingFoundMessage(entries) : nothingFoundMessage,
      sentEntries: { ...entries },
    });
  };
  const hasRequiredEntries = () => fields.every(({ required, value }) => !required || value());

  const syncWithUrl = () => {
    const route = inject(ActivatedRoute);
    const router = inject(Router);
    const { sessionNumber } = inject(Session);
    // Session numbers start over when the page is reloaded, so we combine them with the time the page was loaded.
    const sessionId = `${performance.timeOrigin} ${sessionNumber}`;
    const matchesLatestQuery = (params: Params) =>
      fields.every(({ name }) => (params[name] ?? '') === (latestQuery().sentEntries?.[name as K] ?? ''));

    const readFromUrl = (urlParams: Params) => {
      const state = history.state as { session?: string } | null;
      const isNewHistoryEntry = !state?.session;
      if (isNewHistoryEntry) history.replaceState({ ...state, session: sessionId }, '');
      // The browser's history outlives the session, so an older entry may contain another user's search. Open the page
      // without it.
      const isFromEarlierSession = !isNewHistoryEntry && state.session !== sessionId;
      const params = isFromEarlierSession ? {} : urlParams;
      if (matchesLatestQuery(params)) return;
      for (const { name } of fields) changeEntry(name as K, params[name] ?? '');
      if (hasRequiredEntries()) search();
      else showFullList();
    };
    const writeToUrl = () => {
      const isLeavingPage = !!router.currentNavigation();
      if (isLeavingPage || matchesLatestQuery(route.snapshot.queryParams)) return;
      const { sentEntries: queryParams } = latestQuery();
      untracked(() => void router.navigate([], { relativeTo: route, queryParams, replaceUrl: true }));
    };
    // Don't just read a snapshot: the parameters can change while the page is open, for example when the user goes
    // back.
    route.queryParams.subscribe(readFromUrl);
    effect(writeToUrl);
  };
  if (keepInUrl) syncWithUrl();

  return {
    fields,
    searchOnChange,
    entries,
    value: computed(() => result()?.rows ?? []),
    loaded: computed(() => !!result()),
    sentEntries: computed(() => result()?.query.sentEntries),
    isSearchResult: computed(() => !!result()?.query.sentEntries),
    foundNothing,
    loading: resource.loading,
    failed: resource.failed,
    reload: resource.reload,
    markStale: resource.markStale,
    ensureFresh() {
      // If the last response only led to a message, it doesn't tell us whether the current rows are fresh, so force a
      // reload.
      if (foundNothing()) resource.markStale();
      return resource.ensureFresh();
    },
    setEntry(name, value) {
      const hasChanged = changeEntry(name, value);
      const isChoice = fields.some(field => field.name === name && field.choices);
      if (searchOnChange && hasRequiredEntries()) search();
      else if (hasChanged && isChoice && removesRowsAtOnce) showFullList();
    },
    search,
    showFullList,
    clear() {
      resetEntries();
      showFullList();
    },
  };
}

function createSearchFields<K extends string>(fieldOptions = {} as Record<K, string | SearchField<K>>) {
  const names = Object.keys(fieldOptions) as K[];
  const getOptions = (name: K): SearchField<K> => {
    const field: string | SearchField<K> = fieldOptions[name];
    return typeof field === 'string' ? { label: field } : field;
  };
  const getLabel = (name: K) => {
    const { label } = getOptions(name);
    return typeof label === 'function' ? label() : label;
  };
  const getDefaultValue = (name: K) => getOptions(name).defaultValue?.() ?? '';
  const values = Object.fromEntries(names.map(name => [name, signal(getDefaultValue(name))])) as Record<
    K,
    WritableSignal<string>
  >;
  // Give each entry its own getter, so that a field's choices are only reloaded when an entry that they depend on
  // changes.
  const entries = Object.defineProperties(
    {},
    Object.fromEntries(names.map(name => [name, { enumerable: true, get: values[name] }])),
  ) as Entries<K>;

  const fields = names.map((name): FieldState => {
    const { label: _, dependsOn, choices: loadChoices, ...field } = getOptions(name);
    const canLoadChoices = () => !dependsOn || !!values[dependsOn]();
    const choices = loadChoices && serverResource(() => (canLoadChoices() ? loadChoices(entries) : undefined), []);
    return {
      ...field,
      name,
      label: () => getLabel(name),
      value: values[name],
      choices,
      isVisible: computed(() => !dependsOn || !!choices?.value().length || !!choices?.failed()),
    };
  });

  let hasUserEntries = false;
  /** Sets an entry and clears the ones that depend on it. Returns `false` if the value is the same as before. */
  const changeEntry = (name: K, value: string) => {
    if (value === values[name]()) return false;
    hasUserEntries = true;
    values[name].set(value);
    const dependentNames = names.filter(otherName => getOptions(otherName).dependsOn === name);
    for (const dependentName of dependentNames) changeEntry(dependentName, '');
    return true;
  };
  /**
   * Resets the entries to their defaults. With `sentEntries`, keeps any entry that the user has changed since that
   * search was sent.
   */
  const resetEntries = (sentEntries?: Partial<Entries<K>>) => {
    if (!sentEntries) hasUserEntries = false;
    for (const name of names) {
      const isUnchanged = !sentEntries || sentEntries[name] === values[name]();
      if (isUnchanged) values[name].set(getDefaultValue(name));
    }
  };
  return { fields, entries, changeEntry, resetEntries, hasUserEntries: () => hasUserEntries };
}
