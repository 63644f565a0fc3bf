import { computed, Injectable, signal, untracked, WritableSignal } from '@angular/core';
import { Subject } from 'rxjs';
import { edition } from '@env/editions';
import { inDatabase } from '../database';
import { parseJson } from '../json';
import { reloadApp } from '../page-unload';
import type { DealerLogin } from './login-response';
import type { DataKey, Remembered, Stored, StoredValues, TextKey } from './stored';

/**
 * Key for the sensors and switches of all vehicles. They're kept in the database, because a fleet of thousands of
 * vehicles would exceed the local storage limit.
 */
const ioDefinitionsKey = 'staticIOData';
/**
 * Selections that one screen passes to the next, such as a vehicle, student, ticket or customer. Each tab keeps its
 * own, even after a reload, so two tabs can show different ones.
 */
const tabKeys = ['selectedVin', 'vinGridViewData', 'stin', 'coversationId', 'subject', 'selectedCompanyData'];
/** Local storage key for the ID of the database record that belongs to the stored session. */
const databaseRecordIdKey = 'sessionRecord';

/**
 * Key for the last build version that the server announced to this browser. It isn't part of a session, so it survives
 * logging out.
 */
const buildKey = 'TrackVersionYrw';

/** The session's user. Many requests include one or both of these IDs. */
export interface User {
  companyId: string;
  userId: string;
}

/** What kind of session is open. A `tripLink` visitor only sees the live track of one vehicle. */
export type Visitor = 'fleet' | 'dealer' | 'parent' | 'tripLink';

/**
 * The session's data, backed by the browser's storage. Each key has its own signal, so templates, `computed` and
 * `effect` only re-run when a key that they've read changes. Always write through this class: writing to the storage
 * directly wouldn't update the signals in this tab.
 */
@Injectable({ providedIn: 'root' })
export class Session {
  /**
   * Keeps the user's password in memory only, so it's gone after a reload. We use it to refresh the company's settings,
   * and to check the password on screens that ask for it again.
   */
  readonly storageVariable: { password?: string } = {};
  private readonly dealerLogin = signal<DealerLogin | undefined>(undefined);
  /**
   * The dealer's login response and the last movement report. Despite the name, they're only kept in memory, because
   * they're too large or too sensitive for the storage.
   */
  readonly adminLocalStorage = createMemory(this.dealerLogin);

  /**
   * The kind of session, or `undefined` if the user hasn't logged in or opened a trip link. Dealers have to log in
   * again after a reload, because their login response is only kept in memory.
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
  /**
   * The account ID. Accounts in `phoneCode` editions don't have a password, so we send this instead. `undefined` in all
   * other editions.
   */
  readonly passwordSubstitute = computed(() => (edition().login === 'phoneCode' ? this.user().companyId : undefined));

  /**
   * Changes whenever a session starts or ends in this tab. Compare it before and after an `await` to find out whether
   * the session is still the same.
   */
  sessionNumber = 0;
  /** Emits whenever `sessionNumber` changes. */
  readonly ended = new Subject<void>();

  /**
   * Caches values after the first read or write, so that we only read and parse long texts once. If the session isn't
   * in the browser's storage, this is the only copy.
   */
  private readonly cache = new Map<string, CacheEntry>();
  /** One signal per key. We increment it to notify everything that has read the key. */
  private readonly changeCounts = new Map<string, WritableSignal<number>>();
  /**
   * Whether the session is saved in the browser's storage. If not, it only exists in this tab and is lost on a reload.
   */
  isStored = true;
  /**
   * The company and user that the stored session belonged to when this tab opened it. If they no longer match, another
   * tab has removed or replaced that session.
   */
  private storedOwner = this.visitor() ? readStoredOwner() : undefined;

  constructor() {
    addEventListener('storage', event => this.handleStorageChange(event));
  }

  /**
   * Updates this tab when another tab changes the storage. `key` is `null` if the other tab cleared it with
   * `localStorage.clear()`.
   */
  private handleStorageChange({ key, storageArea }: StorageEvent) {
    if (storageArea !== localStorage || !this.isStored) return;
    const hasOtherOwner = !!this.storedOwner && this.storedOwner !== readStoredOwner();
    if (hasOtherOwner) {
      // Without a reload, this tab could show one company's data while sending requests for another.
      this.end();
      reloadApp();
      return;
    }
    const hasOwnSelection = key !== null && tabKeys.includes(key) && !!this.cache.get(key)?.text;
    if (!hasOwnSelection) this.invalidate(key);
  }

  /**
   * Loads the part of the session that's kept in the database, if there is one. Must finish before anything reads the
   * session. If that part should exist but can't be loaded, this tab continues without a session.
   */
  async restore() {
    const id = localStorage.getItem(databaseRecordIdKey);
    if (!id) return;
    const record = await inDatabase<DatabaseRecord>('readonly', store => store.get('session')).catch(() => undefined);
    if (record?.id === id) this.cache.set(ioDefinitionsKey, { text: record.text });
    else this.begin({}, 'tab');
  }

  /**
   * Whether the user was logged out in this tab, and another tab has started a new session since. The pages here only
   * get that session's live data after a reload.
   */
  needsReload() {
    const hadSession = this.getRemembered('login') !== undefined;
    return hadSession && !this.storedOwner && !!this.visitor();
  }

  /**
   * Adopts a session that was stored after this tab had opened, usually by another tab. From then on, we notice when
   * that session ends or is replaced.
   */
  adoptStoredSession() {
    if (this.visitor()) this.storedOwner ??= readStoredOwner();
  }

  /**
   * Ends the current session and starts a new one. If it doesn't fit into the storage, we keep all of it in memory,
   * because a partly stored session would open an unusable page after a reload.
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
   * Returns the parsed value, or `undefined` if it's missing or isn't valid JSON. All callers get the same object, so
   * copy it before changing it.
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
   * Saves a string as is, e.g. JSON text from the server. If it doesn't fit into the storage, it's lost on a reload.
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

  /**
   * Ends the session and clears the local storage, including keys that aren't in `Stored`. Only the last build version
   * stays.
   */
  clear() {
    emptyStorage();
    this.end();
    this.isStored = true;
    this.storedOwner = undefined;
    this.invalidate(null);
  }

  /** Returns a value that survives logging out. It's lost when the tab is closed. */
  getRemembered<K extends keyof Remembered>(key: K): Remembered[K] | undefined {
    const text = sessionStorage.getItem(key);
    if (text === null) return undefined;
    // Unlike all other values, `login` isn't stored as JSON.
    return key === 'login' ? (text as Remembered[K]) : parseJson<Remembered[K]>(text);
  }

  remember<K extends keyof Remembered>(key: K, value: Remembered[K]) {
    sessionStorage.setItem(key, typeof value === 'string' ? value : JSON.stringify(value));
  }

  /** Tells everything that depends on the current session that it's over, and clears this tab's selections. */
  private end() {
    for (const key of tabKeys) sessionStorage.removeItem(key);
    this.sessionNumber++;
    this.ended.next();
  }

  /** Stores a new session. If it doesn't fit into the storage, we don't store any of it and continue in memory. */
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
      // The local storage may still contain a copy that an older build of the app saved there.
      localStorage.removeItem(ioDefinitionsKey);
      await inDatabase('readwrite', store => store.put({ id, text } satisfies DatabaseRecord, 'session'));
    } catch {
      // Without this record, the stored session would be incomplete after a reload, so continue in memory. That isn't
      // necessary if the database still has an earlier record of this session to fall back on.
      const canRestoreEarlierRecord = !!existingId;
      const isSameSession = sessionNumber === this.sessionNumber;
      if (isSameSession && !canRestoreEarlierRecord) this.continueInMemory();
    }
  }

  private continueInMemory() {
    emptyStorage();
    this.isStored = false;
  }

  /**
   * Reads a value from the cache or the storage, and subscribes the calling template, `computed` or `effect` to its
   * changes.
   */
  private read(key: keyof Stored) {
    this.trackChanges(key);
    const cachedEntry = this.cache.get(key);
    if (cachedEntry) return cachedEntry;
    const text = this.isStored ? (readFromTab(key) ?? localStorage.getItem(key)) : undefined;
    const entry: CacheEntry = { text: text ?? undefined };
    this.cache.set(key, entry);
    // Pin selections to this tab, so that they don't change when the user selects something else in another tab.
    if (text) saveInTab(key, text);
    return entry;
  }

  /** Reads the key's signal, so that the calling template, `computed` or `effect` re-runs when the value changes. */
  private trackChanges(key: keyof Stored) {
    let changeCount = this.changeCounts.get(key);
    if (!changeCount) {
      changeCount = signal(0);
      this.changeCounts.set(key, changeCount);
    }
    changeCount();
  }

  /**
   * Drops the cached value and notifies its readers, so that they read it from the storage again. `null` means all
   * keys, as in `StorageEvent`.
   */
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

/** A stored text, plus its parsed value once `getData` has been called for it. */
interface CacheEntry {
  text?: string;
  value?: unknown;
}

/** A selection in the session storage, with the company and user that it belongs to. */
interface TabValue {
  owner: string;
  text: string;
}

interface DatabaseRecord {
  id: string;
  text: string;
}

const toText = (value: unknown) => (typeof value === 'string' ? value : JSON.stringify(value));

/** Returns the company and user that the stored session belongs to. */
const readStoredOwner = () => `${localStorage.getItem('corpId')} ${localStorage.getItem('userName')}`;

/** Saves a value in the local storage. If it doesn't fit, we remove the previous value, which would be out of date. */
function saveInStorage(key: string, text: string) {
  try {
    localStorage.setItem(key, text);
  } catch {
    localStorage.removeItem(key);
  }
}

/**
 * Saves a selection for this tab, together with its owner. If the browser restores the tab after it was closed, a
 * different user may have logged in since.
 */
function saveInTab(key: string, text: string) {
  if (!tabKeys.includes(key)) return;
  try {
    sessionStorage.setItem(key, JSON.stringify({ owner: readStoredOwner(), text } satisfies TabValue));
  } catch {
    sessionStorage.removeItem(key);
  }
}

/** Returns this tab's selection, or `undefined` if there's none or it belongs to a different user. */
function readFromTab(key: string) {
  if (!tabKeys.includes(key)) return undefined;
  const tabValue = parseJson<TabValue>(sessionStorage.getItem(key));
  return tabValue?.owner === readStoredOwner() ? tabValue.text : undefined;
}

/**
 * Removes the stored session from the local storage and the database. Keeps the last build version and any keys for
 * which `keepsKey` returns `true`.
 */
function emptyStorage({ keepsKey }: { keepsKey: (key: string) => boolean } = { keepsKey: () => false }) {
  const hasDatabaseRecord = !!localStorage.getItem(databaseRecordIdKey);
  if (hasDatabaseRecord) void inDatabase('readwrite', store => store.delete('session')).catch(() => undefined);
  for (const key of Object.keys(localStorage)) {
    if (key !== buildKey && !keepsKey(key)) localStorage.removeItem(key);
  }
}

/** Creates `adminLocalStorage`. The dealer's login is backed by a signal, because `visitor` depends on it. */
const createMemory = (dealerLogin: WritableSignal<DealerLogin | undefined>) => ({
  get dealerLoginData() {
    return dealerLogin();
  },
  set dealerLoginData(login: DealerLogin | undefined) {
    dealerLogin.set(login);
  },
  reportData: undefined as unknown[] | undefined,
});
