import { computed, Injectable, signal, untracked, WritableSignal } from '@angular/core';
import { parseJson } from '../json';
import type { LiveRecord } from '../live/live-record';
import type { AppSettings, DashboardRequest, DealerLogin, IoDefinition, LoginResponse } from './login-response';

/**
 * Every key of the browser's storage, as it stands there. Texts are stored as they are, lists and objects as
 * JSON text. Keys are fixed: other screens, and sessions begun by an earlier version, rely on them.
 */
export interface Stored {
  corpId: string;
  /** The user's id; in the parent edition the parent's phone number. */
  userName: string;
  userId: string;
  companyId: string;
  companySuffix: string;
  login: 'true' | 'false';
  loginData: LoginResponse;
  mainMenu: string[];
  appSettings: AppSettings;
  map: string;
  mapAllowed: string[];
  commandsData: Record<string, Record<string, string | string[]>>;
  staticIOData: Record<string, IoDefinition[]>;
  companyLogo: string;
  inItPage: string;
  dashboardWebSocketData: DashboardRequest;
  /** A phone number that no company holds yet. */
  PhoneNumber: string;
  /** The number now registered for the account, where it differs from the account's id. */
  changedNumber: string;
  entryPoint: string;
  AppName: string;
  esimremovemenu: string[];
  esimdashboardmenu: string[];
  zohoInvoice: string;
  /** The vehicle chosen on one screen for the next. */
  selectedVin: LiveRecord;
  trip: Record<string, unknown>;
  statusChanger: string;
  gridData: LiveRecord[];
  maxLength: string;
  gridDataLength: string;
  updateGridData: string;
  modalFilterData: LiveRecord[];
  /** The status that a dashboard opened the grid with. */
  filterActive: string;
  /** The vehicles behind a part of a chart, for the grid's filter "Vin". */
  vinGridViewData: { type: 'Vin'; count: number; data: string[] };
  /** VIN → address text. */
  cacheAddress: Record<string, string>;
  pageSelector: string;
  /** "true" once the dashboard's introduction was read. */
  delarIntro: string;
  exitPopup: 'true' | 'false';
  /** The hour of the day at which the last notice of expired vehicles opened. */
  SubscriptionDate: number;
  pushStatus: string;
  deviceToken: string;
  imeiNo: string;
  notificationStatus: string;
  device: string;
  stin: string;
  mapLocationPicker: string;
  latLongPickerGeoFence: string;
  TrackVersionYrw: string;
  pdfDownloadLogo: string;
  /** Device model → status → the label shown for it. */
  TesqalCommandsData: Record<string, Record<string, string>>;
  gridDataa: Record<string, unknown>[];
}

/** The record of the logged-in company, as the logins hand it over. */
export interface CompanyInfo {
  companyId?: string;
  logo?: string;
  entryPoint?: string;
}

/** Keys of the session storage, which outlive a log-out. */
export interface Remembered {
  login: 'true' | 'false';
  rememberMe: { compName: string; corpid: string; checked: boolean };
  dealerrememberme: { dealercomp: string };
}

type KeysOf<T, Kind> = { [K in keyof T]: T[K] extends Kind ? K : never }[keyof T];
export type TextKey = KeysOf<Stored, string>;
export type DataKey = Exclude<keyof Stored, TextKey>;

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

  /** Counts the writes of all tabs. */
  readonly writes = signal(0);
  /** Counts how often this tab emptied the storage; other tabs may do so too. */
  endings = 0;

  /** What was read or written, so that a long text is neither fetched nor parsed twice. */
  private readonly known = new Map<string, { text?: string; value?: unknown }>();
  private readonly changes = new Map<string, WritableSignal<number>>();

  constructor() {
    addEventListener('storage', ({ key, storageArea }) => {
      if (storageArea === localStorage) this.forget(key);
    });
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
    this.writeText(key, typeof value === 'string' ? value : JSON.stringify(value));
  }

  /** For values that the server sends as JSON text already. What the storage has no room for ends with the page. */
  writeText(key: keyof Stored, text: string) {
    const isNew = untracked(() => this.stored(key)).text !== text;
    try {
      localStorage.setItem(key, text);
    } catch {
      localStorage.removeItem(key);
    }
    if (isNew) this.known.set(key, { text });
    this.changed(isNew ? [key] : []);
  }

  remove(key: keyof Stored) {
    localStorage.removeItem(key);
    this.forget(key);
  }

  /**
   * Empties the local storage as a whole; a session is never taken apart key by key. The build that the browser has
   * seen is no part of a session.
   */
  clear() {
    const build = localStorage.getItem('TrackVersionYrw');
    localStorage.clear();
    if (build) localStorage.setItem('TrackVersionYrw', build);
    this.endings++;
    this.forget(null);
  }

  remembered<K extends keyof Remembered>(key: K): Remembered[K] | undefined {
    const text = sessionStorage.getItem(key);
    return text === null ? undefined : key === 'login' ? (text as Remembered[K]) : parseJson<Remembered[K]>(text);
  }

  remember<K extends keyof Remembered>(key: K, value: Remembered[K]) {
    sessionStorage.setItem(key, typeof value === 'string' ? value : JSON.stringify(value));
  }

  /** Called after each login: the PDF export finds the company's logo by its key. */
  keepLogo({ companyId }: CompanyInfo) {
    if (companyId) this.write('pdfDownloadLogo', companyId);
  }

  /** Whose session the storage holds at this very moment: another tab's change is there before the news of it. */
  owner() {
    return `${localStorage.getItem('corpId') ?? undefined} ${localStorage.getItem('userName') ?? undefined}`;
  }

  private stored(key: keyof Stored) {
    let change = this.changes.get(key);
    if (!change) this.changes.set(key, (change = signal(0)));
    change();
    let entry = this.known.get(key);
    if (!entry) this.known.set(key, (entry = { text: localStorage.getItem(key) ?? undefined }));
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
      this.writes.update(n => n + 1);
    });
  }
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
