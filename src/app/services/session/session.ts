import { computed, Injectable, signal, untracked, WritableSignal } from '@angular/core';
import { Subject } from 'rxjs';
import { edition } from '@env/editions';
import { inDatabase } from '../database';
import { parseJson } from '../json';
import { reloadApp } from '../page-unload';
import type { DealerLogin } from './login-response';
import type { DataKey, Remembered, Stored, StoredValues, TextKey } from './stored';

/** With thousands of vehicles this one is too long for the browser's storage, so it is kept in the database. */
const longKey = 'staticIOData';
/**
 * What one screen hands to the next. Two tabs may show two vehicles, children or tickets, so neither takes the other's, nor
 * does it after a reload.
 */
const handedOver = ['selectedVin', 'vinGridViewData', 'stin', 'coversationId', 'subject'];
/** Where the storage names the record in the database that belongs to its session. */
const recordKey = 'sessionRecord';

/** The build that the browser has seen is no part of a session. */
const buildKey = 'TrackVersionYrw';

/** Who is logged in, as nearly every request tells. */
export interface User {
  companyId: string;
  userId: string;
}

/** Whoever came by a trip link sees the live track of one vehicle only. */
export type Visitor = 'fleet' | 'dealer' | 'parent' | 'tripLink';

/**
 * The one place that knows the browser's storage. Every key is a signal: whoever reads a value inside a template, a
 * `computed` or an `effect` follows it, and a write wakes nobody else.
 */
@Injectable({ providedIn: 'root' })
export class Session {
  /** Kept in memory only, for the screens that ask for the password again. */
  readonly storageVariable: { password?: string } = {};
  private readonly dealerLogin = signal<DealerLogin | undefined>(undefined);
  /** The dealer's login answer and the last movement report, too large or too private for the storage. */
  readonly adminLocalStorage = memoryOf(this.dealerLogin);

  /** Who is using the app. A dealer's session lives in memory, so a reload ends it. */
  readonly visitor = computed((): Visitor | undefined => {
    if (this.dealerLogin()) return 'dealer';
    if (this.text('login') === 'true') return this.text('AppName') === 'Parent App' ? 'parent' : 'fleet';
    return this.text('inItPage') === 'livetrack' && this.data('trip') ? 'tripLink' : undefined;
  });

  readonly user = computed((): User => ({ companyId: this.text('corpId') ?? '', userId: this.text('userName') ?? '' }));
  /** Who logs in with a code has no password: the account's id stands in for it. */
  readonly passwordSubstitute = computed(() => (edition().login === 'phoneCode' ? this.user().companyId : undefined));

  /** Counts the ends and beginnings of sessions in this tab, for what is remembered of one, or waits for no server. */
  sessionNumber = 0;
  /** Tells of each of them. */
  readonly ended = new Subject<void>();

  /** What was read or written, so that a long text is neither fetched nor parsed twice. */
  private readonly known = new Map<string, { text?: string; value?: unknown }>();
  private readonly changes = new Map<string, WritableSignal<number>>();
  /** Otherwise it lives in this tab alone, until the page is left. */
  private isStored = true;
  /** Whose session this tab shows. */
  private owner = this.visitor() && storedOwner();

  constructor() {
    addEventListener('storage', ({ key, storageArea }) => {
      if (storageArea !== localStorage || !this.isStored) return;
      // Another tab ended or replaced the session. This one would go on showing one company and asking for the next.
      if (this.owner && this.owner !== storedOwner()) {
        this.end();
        return reloadApp();
      }
      const isKept = handedOver.some(each => each === key && this.known.get(each)?.text);
      if (!isKept) this.forget(key);
    });
  }

  /** Fetches what the storage does not hold, before anything reads the session. */
  async restore() {
    const id = localStorage.getItem(recordKey);
    if (!id) return;
    const kept = await inDatabase<LongRecord>('readonly', store => store.get('session')).catch(() => undefined);
    if (kept?.id === id) this.known.set(longKey, { text: kept.text });
    else this.begin({}, 'tab');
  }

  /**
   * Writes a new session in place of any other. It is stored whole or not at all: half of one would open a dead page
   * after a reload.
   */
  begin(values: StoredValues, place: 'storage' | 'tab' = 'storage') {
    const texts = Object.entries(values)
      .filter(([, value]) => value !== undefined && value !== null)
      .map(([key, value]) => [key, textOf(value)] as const);
    const former = [...this.known.keys()];
    this.end();
    this.known.clear();
    texts.forEach(([key, text]) => this.known.set(key, { text }));
    this.isStored = place === 'storage';
    if (this.isStored) this.store();
    this.owner = storedOwner();
    this.changed([...former, ...this.known.keys()]);
  }

  text<K extends TextKey>(key: K): Stored[K] | undefined {
    return this.stored(key).text as Stored[K] | undefined;
  }

  /** A list or object; shared by all who read it, so change a copy. Unreadable text counts as absent. */
  data<K extends DataKey>(key: K): Stored[K] | undefined {
    const entry = this.stored(key);
    if (!('value' in entry)) entry.value = parseJson(entry.text);
    return entry.value as Stored[K] | undefined;
  }

  write<K extends keyof Stored>(key: K, value: Stored[K]) {
    this.writeText(key, textOf(value));
  }

  /** For values that the server sends as JSON text already. What the storage has no room for ends with the page. */
  writeText(key: keyof Stored, text: string) {
    const isNew = untracked(() => this.stored(key)).text !== text;
    if (isNew) this.known.set(key, { text });
    if (this.isStored && key !== longKey) {
      try {
        localStorage.setItem(key, text);
      } catch {
        localStorage.removeItem(key);
      }
      keepInTab(key, text);
    }
    if (!isNew) return;
    if (this.isStored && key === longKey) void this.storeLong(text);
    this.changed([key]);
  }

  remove(key: keyof Stored) {
    if (this.isStored) localStorage.removeItem(key);
    if (handedOver.includes(key)) sessionStorage.removeItem(key);
    this.forget(key);
  }

  /** Empties the local storage as a whole; a session is never taken apart key by key. */
  clear() {
    emptyStorage();
    this.end();
    this.isStored = true;
    this.owner = undefined;
    this.forget(null);
  }

  remembered<K extends keyof Remembered>(key: K): Remembered[K] | undefined {
    const text = sessionStorage.getItem(key);
    return text === null ? undefined : key === 'login' ? (text as Remembered[K]) : parseJson<Remembered[K]>(text);
  }

  remember<K extends keyof Remembered>(key: K, value: Remembered[K]) {
    sessionStorage.setItem(key, typeof value === 'string' ? value : JSON.stringify(value));
  }

  private end() {
    for (const key of handedOver) sessionStorage.removeItem(key);
    this.sessionNumber++;
    this.ended.next();
  }

  private store() {
    emptyStorage(key => this.known.has(key));
    try {
      for (const [key, { text }] of this.known) if (key !== longKey) localStorage.setItem(key, text!);
      const long = this.known.get(longKey)?.text;
      if (long) void this.storeLong(long);
    } catch {
      this.leaveStorage();
    }
  }

  /** Where the database holds a former record of the same session, that one stays good enough. */
  private async storeLong(text: string) {
    const { sessionNumber } = this;
    const former = localStorage.getItem(recordKey);
    const id = former ?? String(Date.now() + Math.random());
    try {
      localStorage.setItem(recordKey, id);
      localStorage.removeItem(longKey);
      await inDatabase('readwrite', store => store.put({ id, text } satisfies LongRecord, 'session'));
    } catch {
      if (!former && sessionNumber === this.sessionNumber) this.leaveStorage();
    }
  }

  private leaveStorage() {
    emptyStorage();
    this.isStored = false;
  }

  private stored(key: keyof Stored) {
    let change = this.changes.get(key);
    if (!change) this.changes.set(key, (change = signal(0)));
    change();
    let entry = this.known.get(key);
    if (!entry) {
      const text = this.isStored ? (keptInTab(key) ?? localStorage.getItem(key)) : undefined;
      this.known.set(key, (entry = { text: text ?? undefined }));
      if (text) keepInTab(key, text);
    }
    return entry;
  }

  /** The next reader looks into the storage again; without a key, all do. */
  private forget(key: string | null) {
    const keys = key === null ? [...this.known.keys()] : [key];
    for (const each of keys) this.known.delete(each);
    this.changed(keys);
  }

  private changed(keys: string[]) {
    untracked(() => {
      for (const key of keys) this.changes.get(key)?.update(n => n + 1);
    });
  }
}

interface Kept {
  owner: string;
  text: string;
}

interface LongRecord {
  id: string;
  text: string;
}

const textOf = (value: unknown) => (typeof value === 'string' ? value : JSON.stringify(value));

const storedOwner = () => `${localStorage.getItem('corpId')} ${localStorage.getItem('userName')}`;

/** With its owner, since the browser copies it into tabs that are opened from this one. */
function keepInTab(key: string, text: string) {
  if (!handedOver.includes(key)) return;
  try {
    sessionStorage.setItem(key, JSON.stringify({ owner: storedOwner(), text }));
  } catch {
    sessionStorage.removeItem(key);
  }
}

function keptInTab(key: string) {
  const kept = handedOver.includes(key) ? parseJson<Kept>(sessionStorage.getItem(key)) : undefined;
  return kept?.owner === storedOwner() ? kept.text : undefined;
}

function emptyStorage(isKept: (key: string) => boolean = () => false) {
  if (localStorage.getItem(recordKey)) {
    void inDatabase('readwrite', store => store.delete('session')).catch(() => undefined);
  }
  for (const key of Object.keys(localStorage)) if (key !== buildKey && !isKept(key)) localStorage.removeItem(key);
}

const memoryOf = (dealerLogin: WritableSignal<DealerLogin | undefined>) => ({
  get dealerLoginData() {
    return dealerLogin();
  },
  set dealerLoginData(login: DealerLogin | undefined) {
    dealerLogin.set(login);
  },
  reportData: undefined as unknown[] | undefined,
});
