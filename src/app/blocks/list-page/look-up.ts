import { computed, effect, inject, signal, Signal, untracked, WritableSignal } from '@angular/core';
import { ActivatedRoute, Params, Router } from '@angular/router';
import { map, Observable } from 'rxjs';
import { Dialogs } from '@app/services/dialogs';
import { Latest, latest } from '@app/services/latest';
import { plainText } from '@app/services/plain-text';
import { Request } from '@app/services/server/request';
import { isRecordList, Reply, Server, understood } from '@app/services/server/server';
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
  fresh?: () => string;
  /** Makes it a pick list. The choices load again when an entry that they are asked with changes. */
  choices?: (entries: Entries<K>) => Observable<readonly string[] | null>;
  /** The pick list before this one. Its choice loads these choices, and empties what was chosen here. */
  after?: K;
}

export interface SearchOptions<T, K extends string> {
  /** By the names of the entries, in the order of the page. A mere text is the label. */
  fields?: Record<K, string | SearchField<K>>;
  request: (entries: Entries<K>) => Request;
  /** The full list, which stands before a search and after Clear. */
  all?: () => Request;
  /** What else stops a search than a missing entry, in words that the user reads. */
  missing?: (entries: Entries<K>) => string | false | undefined;
  /** Told when nothing is found. Without it the list itself says so. */
  none?: string | ((entries: Entries<K>) => string);
  /**
   * Rows found before go with the next answer. They `stay` until others are found, or `go` as soon as another search or
   * another choice begins.
   */
  former?: 'stay' | 'go';
  /** Every choice is a search of its own, as soon as no required one is missing. There is no button for it. */
  follows?: boolean;
  /**
   * Links to the page may name entries, as in `?imeiNo=…`, and so bring what they find. The address names those of every
   * search, for whoever comes back to the page. After a reload or another login, a step back finds it empty.
   */
  linked?: true;
  /** For answers that are no list. What it does not know is no answer. */
  read?: (answer: unknown, sent: Partial<Entries<K>>) => readonly T[] | undefined;
  /** Whether an answer that says something is no refusal. */
  accepts?: (answer: unknown) => boolean;
  /** How the user is told why there is nothing. */
  by?: 'alert' | 'toast';
  /** The answers with which the entries go. */
  forgets?: 'all' | 'refusals';
}

interface ShownField extends Pick<SearchField, 'kind' | 'max' | 'required'> {
  name: string;
  label: () => string;
  value: Signal<string>;
  choices?: Latest<readonly string[]>;
  /** A choice that depends on another one waits for it, and for something to choose from. */
  isOpen: Signal<boolean>;
}

/** What a search has found, or the full list in its place. Without either, and after a refusal, nothing is known. */
export interface LookUp<T, K extends string = string> extends Latest<readonly T[]> {
  readonly fields: readonly ShownField[];
  readonly follows: boolean;
  readonly entries: Entries<K>;
  /** What the search was that found the rows. */
  readonly sent: Signal<Entries<K> | undefined>;
  /** Whether the rows are those of a search. */
  readonly found: Signal<boolean>;
  /** Whether the newest search found nothing. Rows that stay are older. */
  readonly foundNothing: Signal<boolean>;
  enter(name: K, value: string): void;
  /** Sends what is entered now. */
  search(): void;
  /** Leaves what was found, for the full list where there is one. The entries stay. */
  leave(): void;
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
export function lookUp<T extends object, K extends string = never>(options: SearchOptions<T, K>): LookUp<T, K> {
  const { request, all, missing, none, former, follows = false, linked, by, forgets, accepts } = options;
  /** Under another choice they would mislead. */
  const goes = follows || former === 'go';
  const { read = answer => (isRecordList<T>(answer) ? answer : undefined) } = options;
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
    void (by === 'toast' ? dialogs.presentToast(text, 'refusal') : dialogs.showConfirm(text, 'refusal'));

  const judge = (reply: Reply, asked: Question<K>) => {
    const rows =
      reply.value === undefined ? undefined : understood(reply.value, answer => read(answer, asked.sent ?? {}));
    const said = reply.answered && !accepts?.(reply.value) && !(rows && reply.text === 'No Data') && reply.text;
    const refusal = said || (rows?.length === 0 && asked.none);
    if (!refusal && !rows) return null;
    if (asked.sent && (forgets === 'all' || (forgets && refusal))) empty(asked.sent);
    foundNothing.set(!!refusal);
    if (refusal) {
      if (former !== 'stay') shown.set(undefined);
      current = shown()?.question ?? {};
      tell(plainText(refusal));
      // Without a search to change, only another try can bring the list.
      if (!asked.sent && !shown()) return null;
    } else {
      shown.set({ rows: rows!, question: asked });
    }
    return true;
  };
  const answer = latest(() => {
    // Whatever is asked anew is sent at once.
    question();
    const asked = current;
    const wanted = asked.request ?? all?.();
    return wanted && server.reply(wanted).pipe(map(reply => judge(reply, asked)));
  }, false);

  onNewDay(() => areEntered() || question().sent || empty());

  const leave = () => {
    if (!all || goes) shown.set(undefined);
    ask({});
  };
  const search = () => {
    const problem = missing?.(entries);
    if (problem) return tell(problem);
    if (goes) shown.set(undefined);
    ask({
      request: request(entries),
      none: typeof none === 'function' ? none(entries) : none,
      sent: { ...entries },
    });
  };
  const isComplete = () => fields.every(({ required, value }) => !required || value());

  if (linked) {
    const [route, router, { endings }] = [inject(ActivatedRoute), inject(Router), inject(Session)];
    // A reload counts the endings anew.
    const ownSession = `${performance.timeOrigin} ${endings}`;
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
      else leave();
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
    follows,
    entries,
    value: computed(() => shown()?.rows ?? []),
    known: computed(() => !!shown()),
    sent: computed(() => shown()?.question.sent),
    found: computed(() => !!shown()?.question.sent),
    foundNothing,
    loading: answer.loading,
    failed: answer.failed,
    reload: answer.reload,
    age: answer.age,
    renew() {
      if (foundNothing()) answer.age();
      return answer.renew();
    },
    enter(name, value) {
      const isChoice = enter(name, value);
      if (follows && isComplete()) search();
      else if (isChoice && goes) leave();
    },
    search,
    leave,
    clear() {
      empty();
      leave();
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
  const freshOf = (name: K) => fieldOf(name).fresh?.() ?? '';
  const values = Object.fromEntries(names.map(name => [name, signal(freshOf(name))])) as Record<
    K,
    WritableSignal<string>
  >;
  const entries = Object.defineProperties(
    {},
    Object.fromEntries(names.map(name => [name, { enumerable: true, get: values[name] }])),
  ) as Entries<K>;

  const fields = names.map((name): ShownField => {
    const { label: _, after, choices, ...field } = fieldOf(name);
    const hasParent = () => !after || !!values[after]();
    const offered = choices && latest(() => (hasParent() ? choices(entries) : undefined), []);
    return {
      ...field,
      name,
      label: () => labelOf(name),
      value: values[name],
      choices: offered,
      isOpen: computed(() => !after || !!offered?.value().length || !!offered?.failed()),
    };
  });

  /** Whether somebody has entered them, or they are only proposed. */
  let areEntered = false;
  /** Tells whether it was a choice. */
  const enter = (name: K, value: string) => {
    if (value === values[name]()) return false;
    areEntered = true;
    values[name].set(value);
    for (const child of names) if (fieldOf(child).after === name) enter(child, '');
    return !!fieldOf(name).choices;
  };
  /** What was entered since something was sent stays. */
  const empty = (sent?: Partial<Entries<K>>) => {
    if (!sent) areEntered = false;
    for (const name of names) if (!sent || sent[name] === values[name]()) values[name].set(freshOf(name));
  };
  return { fields, entries, enter, empty, areEntered: () => areEntered };
}
