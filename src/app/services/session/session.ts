import { computed, Injectable, signal, untracked, WritableSignal } from '@angular/core';
import { Subject } from 'rxjs';
import { edition } from '@env/editions';
import { inDatabase } from '../database';
import { parseJson } from '../json';
import { reloadApp } from '../page-unload';
import type { DealerLogin } from './login-response';
import type { DataKey, Remembered, Stored, StoredValues, TextKey } from './stored';

/**
 * Key of the sensors and switches of all vehicles. They are saved in the database, because those of thousands of
 * vehicles exceed the limit of the local storage.
 */
const ioDefinitionsKey = 'staticIOData';
/**
 * Selections that one screen passes to the next. Each tab has its own, also after a reload, because two tabs may show
 * two vehicles, students, tickets or customers.
 */
const tabKeys = ['selectedVin', 'vinGridViewData', 'stin', 'coversationId', 'subject', 'selectedCompanyData'];
/** Key in the local storage. Its value is the id of the database record that belongs to the stored session. */
const databaseRecordIdKey = 'sessionRecord';

/** Key of the last build that this browser has loaded. It isn't part of a session, so it is never cleared. */
const buildKey = 'TrackVersionYrw';

/** The user who is logged in. Nearly every request contains these ids. */
export interface User {
  companyId: string;
  userId: string;
}

/** The kind of session. With a "tripLink", the user only sees the live track of one vehicle. */
export type Visitor = 'fleet' | 'dealer' | 'parent' | 'tripLink';

/**
 * The session's data, saved in the browser's storage. No other file accesses that storage. Every key has its own
 * signal, so templates, `computed` and `effect` react to changes of the keys that they read, and only to those.
 */
@Injectable({ providedIn: 'root' })
export class Session {
  /** Kept in memory only, for the screens that ask for the password again. */
  readonly storageVariable: { password?: string } = {};
  private readonly dealerLogin = signal<DealerLogin | undefined>(undefined);
  /**
   * The response to the dealer's login and the last movement report. They are kept in memory, because they are too
   * large or too sensitive for the storage.
   */
  readonly adminLocalStorage = createMemory(this.dealerLogin);

  /**
   * The kind of session, or `undefined` without a login. A reload ends a dealer's session, because it is only in
   * memory.
   */
  readonly visitor = computed((): Visitor | undefined => {
    if (this.dealerLogin()) return 'dealer';
    if (this.getText('login') === 'true') return this.getText('AppName') === 'Parent App' ? 'parent' : 'fleet';
    return this.getText('inItPage') === 'livetrack' && this.getData('trip') ? 'tripLink' : undefined;
  });

  readonly user = computed((): User => ({
    companyId: this.getText('corpId') ?? '',
    userId: this.getText('userName') ?? '',
  }));
  /** The account's id, which is sent in place of a password in editions where users log in with a code. */
  readonly passwordSubstitute = computed(() => (edition().login === 'phoneCode' ? this.user().companyId : undefined));

  /**
   * Changes whenever a session starts or ends in this tab. Compare it after waiting, to detect that the session is
   * over.
   */
  sessionNumber = 0;
  /** Emits whenever `sessionNumber` changes. */
  readonly ended = new Subject<void>();

  /** Values that were read or written, so that long texts are read from the storage and parsed only once. */
  private readonly cache = new Map<string, CacheEntry>();
  /** One signal per key, which counts the changes of its value. */
  private readonly changeCounts = new Map<string, WritableSignal<number>>();
  /**
   * Whether the session is in the browser's storage. Otherwise it exists only in this tab, until the page is closed.
   */
  private isStored = true;
  /**
   * Company and user of the stored session when this tab started to show it. Another tab may replace that session.
   */
  private storedOwner = this.visitor() ? readStoredOwner() : undefined;

  constructor() {
    addEventListener('storage', event => this.handleStorageChange(event));
  }

  /** Updates this tab after another tab has changed the storage. `key` is `null` if that tab has cleared it. */
  private handleStorageChange({ key, storageArea }: StorageEvent) {
    if (storageArea !== localStorage || !this.isStored) return;
    const hasOtherOwner = !!this.storedOwner && this.storedOwner !== readStoredOwner();
    if (hasOtherOwner) {
      // Without a reload, this tab would show one company and send requests for another.
      this.end();
      reloadApp();
      return;
    }
    const hasOwnSelection = key !== null && tabKeys.includes(key) && !!this.cache.get(key)?.text;
    if (!hasOwnSelection) this.invalidate(key);
  }

  /**
   * Loads the part of the session that is in the database. Must finish before anything reads the session. If that part
   * is missing, the session ends.
   */
  async restore() {
    const id = localStorage.getItem(databaseRecordIdKey);
    if (!id) return;
    const record = await inDatabase<DatabaseRecord>('readonly', store => store.get('session')).catch(() => undefined);
    if (record?.id === id) this.cache.set(ioDefinitionsKey, { text: record.text });
    else this.begin({}, 'tab');
  }

  /**
   * Replaces the current session with a new one. If the storage has no room for all of it, none of it is stored,
   * because an incomplete session would open an unusable page after a reload.
   */
  begin(values: StoredValues, place: 'storage' | 'tab' = 'storage') {
    const texts = Object.entries(values)
      .filter(([, value]) => value !== undefined && value !== null)
      .map(([key, value]) => [key, toText(value)] as const);
    const previousKeys = [...this.cache.keys()];
    this.end();
    this.cache.clear();
    texts.forEach(([key, text]) => this.cache.set(key, { text }));
    this.isStored = place === 'storage';
    if (this.isStored) this.store();
    this.storedOwner = readStoredOwner();
    this.notifyReaders([...previousKeys, ...this.cache.keys()]);
  }

  getText<K extends TextKey>(key: K): Stored[K] | undefined {
    return this.read(key).text as Stored[K] | undefined;
  }

  /**
   * Returns a list or an object, or `undefined` if it is missing or isn't valid JSON. All callers get the same
   * instance: copy it before changing it.
   */
  getData<K extends DataKey>(key: K): Stored[K] | undefined {
    const entry = this.read(key);
    if (!('value' in entry)) entry.value = parseJson(entry.text);
    return entry.value as Stored[K] | undefined;
  }

  write<K extends keyof Stored>(key: K, value: Stored[K]) {
    this.writeText(key, toText(value));
  }

  /**
   * Writes a string unchanged, for example JSON text from the server. If the storage has no room for it, the value is
   * lost on a reload.
   */
  writeText(key: keyof Stored, text: string) {
    const hasChanged = untracked(() => this.read(key)).text !== text;
    if (hasChanged) this.cache.set(key, { text });
    if (this.isStored && key !== ioDefinitionsKey) {
      saveInStorage(key, text);
      saveInTab(key, text);
    }
    if (!hasChanged) return;
    if (this.isStored && key === ioDefinitionsKey) void this.storeInDatabase(text);
    this.notifyReaders([key]);
  }

  remove(key: keyof Stored) {
    if (this.isStored) localStorage.removeItem(key);
    if (tabKeys.includes(key)) sessionStorage.removeItem(key);
    this.invalidate(key);
  }

  /** Ends the session and clears the local storage, including keys that aren't in `Stored`. */
  clear() {
    emptyStorage();
    this.end();
    this.isStored = true;
    this.storedOwner = undefined;
    this.invalidate(null);
  }

  /** Returns a value that stays after a log-out, until the tab is closed. */
  getRemembered<K extends keyof Remembered>(key: K): Remembered[K] | undefined {
    const text = sessionStorage.getItem(key);
    if (text === null) return undefined;
    // Unlike all other values, `login` isn't stored as JSON.
    return key === 'login' ? (text as Remembered[K]) : parseJson<Remembered[K]>(text);
  }

  remember<K extends keyof Remembered>(key: K, value: Remembered[K]) {
    sessionStorage.setItem(key, typeof value === 'string' ? value : JSON.stringify(value));
  }

  /** Cancels everything that waits for the current session, and removes the selections of this tab. */
  private end() {
    for (const key of tabKeys) sessionStorage.removeItem(key);
    this.sessionNumber++;
    this.ended.next();
  }

  /** Stores all values of a new session, or none if the storage has no room for them. */
  private store() {
    emptyStorage({ keepsKey: key => this.cache.has(key) });
    try {
      for (const [key, { text }] of this.cache) if (key !== ioDefinitionsKey) localStorage.setItem(key, text!);
      const ioDefinitions = this.cache.get(ioDefinitionsKey)?.text;
      if (ioDefinitions) void this.storeInDatabase(ioDefinitions);
    } catch {
      this.continueInMemory();
    }
  }

  /** Saves the value of `ioDefinitionsKey`, the only part of the session that is kept in the database. */
  private async storeInDatabase(text: string) {
    const { sessionNumber } = this;
    const existingId = localStorage.getItem(databaseRecordIdKey);
    const id = existingId ?? String(Date.now() + Math.random());
    try {
      localStorage.setItem(databaseRecordIdKey, id);
      // Earlier versions of the app saved the value in the local storage.
      localStorage.removeItem(ioDefinitionsKey);
      await inDatabase('readwrite', store => store.put({ id, text } satisfies DatabaseRecord, 'session'));
    } catch {
      // Without this value, the stored session would be incomplete after a reload. But if the database still contains
      // an earlier record of this session, a reload uses that.
      const canRestoreEarlierRecord = !!existingId;
      const isSameSession = sessionNumber === this.sessionNumber;
      if (isSameSession && !canRestoreEarlierRecord) this.continueInMemory();
    }
  }

  /** Continues the session in memory only. */
  private continueInMemory() {
    emptyStorage();
    this.isStored = false;
  }

  /** Returns the cached value of a key, or reads it from the storage. Registers the caller for changes of the key. */
  private read(key: keyof Stored) {
    this.trackChanges(key);
    const cachedEntry = this.cache.get(key);
    if (cachedEntry) return cachedEntry;
    const text = this.isStored ? (readFromTab(key) ?? localStorage.getItem(key)) : undefined;
    const entry: CacheEntry = { text: text ?? undefined };
    this.cache.set(key, entry);
    // From now on this tab keeps its selection, even if another tab selects something else.
    if (text) saveInTab(key, text);
    return entry;
  }

  /**
   * Reads the signal of a key, so that the calling template, `computed` or `effect` runs again when the value changes.
   */
  private trackChanges(key: keyof Stored) {
    let changeCount = this.changeCounts.get(key);
    if (!changeCount) {
      changeCount = signal(0);
      this.changeCounts.set(key, changeCount);
    }
    changeCount();
  }

  /** Makes readers of the key read the storage again. `null` means all keys, as in `StorageEvent`. */
  private invalidate(key: string | null) {
    const keys = key === null ? [...this.cache.keys()] : [key];
    for (const invalidKey of keys) this.cache.delete(invalidKey);
    this.notifyReaders(keys);
  }

  private notifyReaders(keys: string[]) {
    untracked(() => {
      for (const key of keys) this.changeCounts.get(key)?.update(count => count + 1);
    });
  }
}

/** A stored text, and its parsed value if it was needed as data. */
interface CacheEntry {
  text?: string;
  value?: unknown;
}

/** A value in the session storage, with the session that it belongs to. */
interface TabValue {
  owner: string;
  text: string;
}

interface DatabaseRecord {
  id: string;
  text: string;
}

const toText = (value: unknown) => (typeof value === 'string' ? value : JSON.stringify(value));

/** Returns the company and the user of the session in the storage. */
const readStoredOwner = () => `${localStorage.getItem('corpId')} ${localStorage.getItem('userName')}`;

/** Saves a value. If the storage has no room for it, removes the previous one, which would be outdated. */
function saveInStorage(key: string, text: string) {
  try {
    localStorage.setItem(key, text);
  } catch {
    localStorage.removeItem(key);
  }
}

/**
 * Saves a selection for this tab. The owner is saved with it, because the browser copies the session storage to tabs
 * that are opened from this one, and another user may log in there.
 */
function saveInTab(key: string, text: string) {
  if (!tabKeys.includes(key)) return;
  try {
    sessionStorage.setItem(key, JSON.stringify({ owner: readStoredOwner(), text } satisfies TabValue));
  } catch {
    sessionStorage.removeItem(key);
  }
}

/** Returns this tab's selection, or `undefined` if it has none for the stored session. */
function readFromTab(key: string) {
  if (!tabKeys.includes(key)) return undefined;
  const tabValue = parseJson<TabValue>(sessionStorage.getItem(key));
  return tabValue?.owner === readStoredOwner() ? tabValue.text : undefined;
}

/** Removes the stored session, except for the keys that `keepsKey` returns `true` for. */
function emptyStorage({ keepsKey }: { keepsKey: (key: string) => boolean } = { keepsKey: () => false }) {
  const hasDatabaseRecord = !!localStorage.getItem(databaseRecordIdKey);
  if (hasDatabaseRecord) void inDatabase('readwrite', store => store.delete('session')).catch(() => undefined);
  for (const key of Object.keys(localStorage)) {
    if (key !== buildKey && !keepsKey(key)) localStorage.removeItem(key);
  }
}

/** Creates the values of `adminLocalStorage`. The login is a signal, because it determines the kind of session. */
const createMemory = (dealerLogin: WritableSignal<DealerLogin | undefined>) => ({
  get dealerLoginData() {
    return dealerLogin();
  },
  set dealerLoginData(login: DealerLogin | undefined) {
    dealerLogin.set(login);
  },
  reportData: undefined as unknown[] | undefined,
});
