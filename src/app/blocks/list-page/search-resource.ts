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
  /** Type of the entry; any text by default. Blanks are removed from numbers and ids. */
  kind?: 'number' | 'id' | 'day';
  /** The last day that can be chosen. */
  max?: () => string;
  required?: boolean;
  /** The first value, which "Clear" restores. */
  defaultValue?: () => string;
  /** Makes the field a list of choices. They are loaded again when an entry changes that the function reads. */
  choices?: (entries: Entries<K>) => Observable<readonly string[] | null>;
  /** The field that the choices depend on. When it changes, this field is cleared. */
  dependsOn?: K;
}

export interface SearchOptions<T, K extends string> {
  /** The fields by their names, in the order of the page. A string is a text field with this label. */
  fields?: Record<K, string | SearchField<K>>;
  request: (entries: Entries<K>) => Request;
  /** Request for the full list, which is shown before a search and after "Clear". */
  fullListRequest?: () => Request;
  /** Returns why the search can't be sent. Missing required entries are checked separately. */
  validate?: (entries: Entries<K>) => string | false | undefined;
  /** Message if nothing is found. By default the list shows its own text for that. */
  nothingFoundMessage?: string | ((entries: Entries<K>) => string);
  /**
   * When the rows of the last search are removed. By default, that is when the next response arrives. With
   * `resultsFound`, the rows stay until another search finds something. With `searchStarts`, they are removed when
   * another search starts, or when the user chooses something else in a field with choices.
   */
  keepRowsUntil?: 'searchStarts' | 'resultsFound';
  /** Searches whenever an entry changes, if no required entry is missing. There is no search button then. */
  searchOnChange?: boolean;
  /**
   * Keeps the entries in the query parameters, so that links can open the page with a search, and the back button
   * restores it. After a reload or a new login, older history entries open the page without a search.
   */
  keepInUrl?: true;
  /** Reads the rows from a response that is not a plain list; `undefined` if the response has no rows. */
  parseRows?: (response: unknown, sentEntries: Partial<Entries<K>>) => readonly T[] | undefined;
  /**
   * Whether a response with a message is a success. By default a message means that the server has refused the search.
   */
  isSuccess?: (response: unknown) => boolean;
  showMessageAs?: 'alert' | 'toast';
  /** After which responses to a search the fields are cleared. By default, the entries stay. */
  clearFieldsAfter?: 'anyResponse' | 'refusal';
}

/** A field for `app-search`. */
interface FieldState extends Pick<SearchField, 'kind' | 'max' | 'required'> {
  name: string;
  label: () => string;
  value: Signal<string>;
  choices?: ServerResource<readonly string[]>;
  /** Whether the field is shown. One that depends on another field is hidden until it has choices. */
  isVisible: Signal<boolean>;
}

/** The rows of a search, or the full list. `loaded` is `false` if there is neither, and after a refusal. */
export interface SearchResource<T, K extends string = string> extends ServerResource<readonly T[]> {
  readonly fields: readonly FieldState[];
  readonly searchOnChange: boolean;
  readonly entries: Entries<K>;
  /** The entries that found the shown rows; `undefined` for the full list. */
  readonly sentEntries: Signal<Entries<K> | undefined>;
  /** Whether the shown rows are the result of a search. */
  readonly isSearchResult: Signal<boolean>;
  /** Whether the last search found nothing. The rows of an earlier search may still be shown. */
  readonly foundNothing: Signal<boolean>;
  setEntry(name: K, value: string): void;
  /** Searches with the current entries. */
  search(): void;
  /**
   * Replaces the search result with the full list. If the search has no full list, nothing is shown. The entries stay.
   */
  showFullList(): void;
  /** Like `showFullList`, but also restores the default entries. */
  clear(): void;
}

/** A search. A query without a `request` loads the full list. */
interface Query<K extends string> {
  request?: Request;
  nothingFoundMessage?: string;
  sentEntries?: Entries<K>;
}

/**
 * Creates a list with a search. `app-search` shows the fields of the search. If a server responds with a text, or with
 * a `message` in a record or in the first row, the search counts as refused, and the user reads that message. `reload`
 * repeats the request for the rows that are shown.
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
  // With `searchOnChange`, old rows would seem to belong to the new choice.
  const removesRowsAtOnce = searchOnChange || keepRowsUntil === 'searchStarts';
  const dialogs = inject(Dialogs);
  const server = inject(Server);
  const { fields, entries, changeEntry, resetEntries, hasUserEntries } = createSearchFields(options.fields);

  const latestQuery = signal<Query<K>>({});
  const result = signal<{ rows: readonly T[]; query: Query<K> } | undefined>(undefined);
  const foundNothing = signal(false);
  /** What `reload` requests: the latest query, or that of the shown rows if the latest one found nothing. */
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

  /** Returns the message to show instead of rows: the server's refusal, or that nothing was found. */
  const findProblem = (reply: Reply, query: Query<K>, rows?: readonly T[]) => {
    // The text of an empty list is not a refusal.
    const isEmptyList = !!rows && reply.isUsable && reply.text === noData;
    const isRefused = reply.isUsable && !!reply.text && !isSuccess?.(reply.value) && !isEmptyList;
    if (isRefused) return reply.text;
    return rows?.length === 0 ? query.nothingFoundMessage : undefined;
  };

  /** Shows why there are no rows. Returns 'failed' if the user can do nothing but try again. */
  const showProblem = (problem: string, { sentEntries }: Query<K>) => {
    if (keepRowsUntil !== 'resultsFound') result.set(undefined);
    // A reload must repeat the request for the rows that are still shown.
    queryToLoad = result()?.query ?? {};
    showMessage(htmlToText(problem));
    // If the full list is refused, the user has no entries to correct and can only try again.
    const isFullListRefused = !sentEntries && !result();
    return isFullListRefused ? 'failed' : 'shown';
  };

  /** Shows the rows or a message. Returns 'failed' if the list should offer to try again. */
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
    // Read the signal, so that every new query is sent at once.
    latestQuery();
    const query = queryToLoad;
    const queryRequest = query.request ?? fullListRequest?.();
    if (!queryRequest) return undefined;
    // A resource fails if its request delivers `null`.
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

  // Default dates follow the calendar until the user has used the search.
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
    // Session numbers start again after a reload, so the time of the reload is part of the id.
    const sessionId = `${performance.timeOrigin} ${sessionNumber}`;
    const matchesLatestQuery = (params: Params) =>
      fields.every(({ name }) => (params[name] ?? '') === (latestQuery().sentEntries?.[name as K] ?? ''));

    const readFromUrl = (urlParams: Params) => {
      const state = history.state as { session?: string } | null;
      const isNewHistoryEntry = !state?.session;
      if (isNewHistoryEntry) history.replaceState({ ...state, session: sessionId }, '');
      // The browser's history outlives the session, so older entries may contain searches of another user. They open
      // the page without a search.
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
    // The parameters also change while the page is open, for example with the back button.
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
      // Force a reload: the last response belongs to the search without results, not to the rows that are shown.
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
  // Each property reads only its own signal, so that choices are loaded again only if an entry changes that they read.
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
  /** Changes an entry, and clears those that depend on it. Returns whether the value is a different one. */
  const changeEntry = (name: K, value: string) => {
    if (value === values[name]()) return false;
    hasUserEntries = true;
    values[name].set(value);
    const dependentNames = names.filter(otherName => getOptions(otherName).dependsOn === name);
    for (const dependentName of dependentNames) changeEntry(dependentName, '');
    return true;
  };
  /** Restores the default values. With `sentEntries`, entries that have changed since they were sent stay. */
  const resetEntries = (sentEntries?: Partial<Entries<K>>) => {
    if (!sentEntries) hasUserEntries = false;
    for (const name of names) {
      const isUnchanged = !sentEntries || sentEntries[name] === values[name]();
      if (isUnchanged) values[name].set(getDefaultValue(name));
    }
  };
  return { fields, entries, changeEntry, resetEntries, hasUserEntries: () => hasUserEntries };
}
