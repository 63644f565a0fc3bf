import { computed, effect, inject, signal, Signal, untracked, WritableSignal } from '@angular/core';
import { ActivatedRoute, Params, Router } from '@angular/router';
import { map, Observable } from 'rxjs';
import { Dialogs } from '@app/services/dialogs';
import { ServerResource, serverResource } from '@app/services/server-resource';
import { htmlToText } from '@app/services/html-to-text';
import { Request } from '@app/services/server/request';
import { isRecordList, Reply, Server, parseResponse } from '@app/services/server/server';
import { Session } from '@app/services/session/session';
import { onNewDay } from '@app/services/today';

type Entries<K extends string> = Readonly<Record<K, string>>;

export interface SearchField<K extends string = string> {
  label: string | (() => string);
  /** Numbers and ids lose all blanks. */
  kind?: 'number' | 'id' | 'day';
  /** The last day to choose. */
  max?: () => string;
  required?: boolean;
  /** What it holds at first and after Clear. */
  defaultValue?: () => string;
  /** Makes it a pick list. The choices load again when an entry that they are asked with changes. */
  choices?: (entries: Entries<K>) => Observable<readonly string[] | null>;
  /** The pick list before this one. Its choice loads these choices, and empties what was chosen here. */
  dependsOn?: K;
}

export interface SearchOptions<T, K extends string> {
  /** By the names of the entries, in the order of the page. A mere text is the label. */
  fields?: Record<K, string | SearchField<K>>;
  request: (entries: Entries<K>) => Request;
  /** The full list, which stands before a search and after Clear. */
  fullList?: () => Request;
  /** What else stops a search than a missing entry, in words that the user reads. */
  validate?: (entries: Entries<K>) => string | false | undefined;
  /** Told when nothing is found. Without it the list itself says so. */
  nothingFoundMessage?: string | ((entries: Entries<K>) => string);
  /**
   * Rows found before go with the next answer. They `stay` until others are found, or `go` as soon as another search or
   * another choice begins.
   */
  previousRows?: 'stay' | 'go';
  /** Every choice is a search of its own, as soon as no required one is missing. There is no button for it. */
  searchOnChange?: boolean;
  /**
   * Links to the page may name entries, as in `?imeiNo=…`, and so bring what they find. The address names those of every
   * search, for whoever comes back to the page. After a reload or another login, a step back finds it empty.
   */
  keepInUrl?: true;
  /** For answers that are no list. What it does not know is no answer. */
  parseRows?: (answer: unknown, sent: Partial<Entries<K>>) => readonly T[] | undefined;
  /** Whether an answer that says something is no refusal. */
  isAccepted?: (answer: unknown) => boolean;
  /** How the user is told why there is nothing. */
  showAs?: 'alert' | 'toast';
  /** The answers with which the entries go. */
  clearFieldsAfter?: 'all' | 'refusals';
}

interface ShownField extends Pick<SearchField, 'kind' | 'max' | 'required'> {
  name: string;
  label: () => string;
  value: Signal<string>;
  choices?: ServerResource<readonly string[]>;
  /** A choice that depends on another one waits for it, and for something to choose from. */
  isOpen: Signal<boolean>;
}

/** What a search has found, or the full list in its place. Without either, and after a refusal, nothing is known. */
export interface SearchResource<T, K extends string = string> extends ServerResource<readonly T[]> {
  readonly fields: readonly ShownField[];
  readonly searchOnChange: boolean;
  readonly entries: Entries<K>;
  /** What the search was that found the rows. */
  readonly sentEntries: Signal<Entries<K> | undefined>;
  /** Whether the rows are those of a search. */
  readonly isSearchResult: Signal<boolean>;
  /** Whether the newest search found nothing. Rows that stay are older. */
  readonly foundNothing: Signal<boolean>;
  setEntry(name: K, value: string): void;
  /** Sends what is entered now. */
  search(): void;
  /** Leaves what was found, for the full list where there is one. The entries stay. */
  showFullList(): void;
  /** Empties the entries too. */
  clear(): void;
}

/** Without a request it asks for the full list. */
interface Question<K extends string> {
  request?: Request;
  none?: string;
  /** The entries that it was made of. */
  sent?: Entries<K>;
}

/**
 * A list that is searched for; `app-search` shows its fields. The server refuses a search in words, or with the
 * `message` of a record or a first row; the user reads them. `reload` brings the server's state of what is in sight.
 */
export function searchResource<T extends object, K extends string = never>(
  options: SearchOptions<T, K>,
): SearchResource<T, K> {
  const {
    request,
    fullList,
    validate,
    nothingFoundMessage,
    previousRows,
    searchOnChange = false,
    keepInUrl,
    showAs,
    clearFieldsAfter,
    isAccepted,
  } = options;
  /** Under another choice they would mislead. */
  const goes = searchOnChange || previousRows === 'go';
  const { parseRows = answer => (isRecordList<T>(answer) ? answer : undefined) } = options;
  const dialogs = inject(Dialogs);
  const server = inject(Server);
  const { fields, entries, enter, empty, areEntered } = searchEntries(options.fields);

  const question = signal<Question<K>>({});
  const shown = signal<{ rows: readonly T[]; question: Question<K> } | undefined>(undefined);
  const foundNothing = signal(false);
  /** What `reload` asks: the newest question, unless it brought nothing and other rows are still in sight. */
  let current = question();

  const ask = (next: Question<K>) => {
    current = next;
    question.set(next);
  };
  const tell = (text: string) =>
    void (showAs === 'toast' ? dialogs.presentToast(text, 'refusal') : dialogs.showConfirm(text, 'refusal'));

  const judge = (reply: Reply, asked: Question<K>) => {
    const rows =
      reply.value === undefined ? undefined : parseResponse(reply.value, answer => parseRows(answer, asked.sent ?? {}));
    const said = reply.answered && !isAccepted?.(reply.value) && !(rows && reply.text === 'No Data') && reply.text;
    const refusal = said || (rows?.length === 0 && asked.none);
    if (!refusal && !rows) return null;
    if (asked.sent && (clearFieldsAfter === 'all' || (clearFieldsAfter && refusal))) empty(asked.sent);
    foundNothing.set(!!refusal);
    if (refusal) {
      if (previousRows !== 'stay') shown.set(undefined);
      current = shown()?.question ?? {};
      tell(htmlToText(refusal));
      // Without a search to change, only another try can bring the list.
      if (!asked.sent && !shown()) return null;
    } else {
      shown.set({ rows: rows!, question: asked });
    }
    return true;
  };
  const answer = serverResource(() => {
    // Whatever is asked anew is sent at once.
    question();
    const asked = current;
    const wanted = asked.request ?? fullList?.();
    return wanted && server.reply(wanted).pipe(map(reply => judge(reply, asked)));
  }, false);

  onNewDay(() => areEntered() || question().sent || empty());

  const showFullList = () => {
    if (!fullList || goes) shown.set(undefined);
    ask({});
  };
  const search = () => {
    const problem = validate?.(entries);
    if (problem) return tell(problem);
    if (goes) shown.set(undefined);
    ask({
      request: request(entries),
      none: typeof nothingFoundMessage === 'function' ? nothingFoundMessage(entries) : nothingFoundMessage,
      sent: { ...entries },
    });
  };
  const isComplete = () => fields.every(({ required, value }) => !required || value());

  if (keepInUrl) {
    const [route, router, { sessionNumber }] = [inject(ActivatedRoute), inject(Router), inject(Session)];
    // A reload counts the endings anew.
    const ownSession = `${performance.timeOrigin} ${sessionNumber}`;
    const isAsked = (named: Params) =>
      fields.every(({ name }) => (named[name] ?? '') === (question().sent?.[name as K] ?? ''));
    // The menu and a step back may lead to the page that is open already.
    route.queryParams.subscribe(address => {
      // The browser's history outlives a session, so every address keeps the mark of the session that it was opened in.
      const state = { session: ownSession, ...(history.state as object) };
      history.replaceState(state, '');
      const named = state.session === ownSession ? address : {};
      if (isAsked(named)) return;
      for (const { name } of fields) enter(name as K, named[name] ?? '');
      if (isComplete()) search();
      else showFullList();
    });
    effect(() => {
      // Whoever is on his way to another page goes on.
      if (router.currentNavigation() || isAsked(route.snapshot.queryParams)) return;
      const { sent: queryParams } = question();
      untracked(() => void router.navigate([], { relativeTo: route, queryParams, replaceUrl: true }));
    });
  }

  return {
    fields,
    searchOnChange: searchOnChange,
    entries,
    value: computed(() => shown()?.rows ?? []),
    loaded: computed(() => !!shown()),
    sentEntries: computed(() => shown()?.question.sent),
    isSearchResult: computed(() => !!shown()?.question.sent),
    foundNothing,
    loading: answer.loading,
    failed: answer.failed,
    reload: answer.reload,
    markStale: answer.markStale,
    ensureFresh() {
      if (foundNothing()) answer.markStale();
      return answer.ensureFresh();
    },
    setEntry(name, value) {
      const isChoice = enter(name, value);
      if (searchOnChange && isComplete()) search();
      else if (isChoice && goes) showFullList();
    },
    search,
    showFullList,
    clear() {
      empty();
      showFullList();
    },
  };
}

/** What is typed and chosen. Whoever reads one entry follows that one alone. */
function searchEntries<K extends string>(declared = {} as Record<K, string | SearchField<K>>) {
  const names = Object.keys(declared) as K[];
  const fieldOf = (name: K): SearchField<K> => {
    const field: string | SearchField<K> = declared[name];
    return typeof field === 'string' ? { label: field } : field;
  };
  const labelOf = (name: K) => {
    const { label } = fieldOf(name);
    return typeof label === 'function' ? label() : label;
  };
  const defaultOf = (name: K) => fieldOf(name).defaultValue?.() ?? '';
  const values = Object.fromEntries(names.map(name => [name, signal(defaultOf(name))])) as Record<
    K,
    WritableSignal<string>
  >;
  const entries = Object.defineProperties(
    {},
    Object.fromEntries(names.map(name => [name, { enumerable: true, get: values[name] }])),
  ) as Entries<K>;

  const fields = names.map((name): ShownField => {
    const { label: _, dependsOn, choices, ...field } = fieldOf(name);
    const hasParent = () => !dependsOn || !!values[dependsOn]();
    const offered = choices && serverResource(() => (hasParent() ? choices(entries) : undefined), []);
    return {
      ...field,
      name,
      label: () => labelOf(name),
      value: values[name],
      choices: offered,
      isOpen: computed(() => !dependsOn || !!offered?.value().length || !!offered?.failed()),
    };
  });

  /** Whether somebody has entered them, or they are only proposed. */
  let areEntered = false;
  /** Tells whether it was a choice. */
  const enter = (name: K, value: string) => {
    if (value === values[name]()) return false;
    areEntered = true;
    values[name].set(value);
    for (const child of names) if (fieldOf(child).dependsOn === name) enter(child, '');
    return !!fieldOf(name).choices;
  };
  /** What was entered since something was sent stays. */
  const empty = (sent?: Partial<Entries<K>>) => {
    if (!sent) areEntered = false;
    for (const name of names) if (!sent || sent[name] === values[name]()) values[name].set(defaultOf(name));
  };
  return { fields, entries, enter, empty, areEntered: () => areEntered };
}
