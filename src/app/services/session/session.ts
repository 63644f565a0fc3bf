import { Injectable, signal, untracked } from '@angular/core';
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

/** Keys of the session storage, which outlive a log-out. */
export interface Remembered {
  login: 'true' | 'false';
  rememberMe: { compName: string; corpid: string; checked: boolean };
  dealerrememberme: { dealercomp: string };
}

type KeysOf<T, Kind> = { [K in keyof T]: T[K] extends Kind ? K : never }[keyof T];
export type TextKey = KeysOf<Stored, string>;
export type DataKey = Exclude<keyof Stored, TextKey>;

/** The one place that knows the browser's storage. */
@Injectable({ providedIn: 'root' })
export class Session {
  /** Kept in memory only, for the screens that ask for the password again. */
  readonly storageVariable: { password?: string } = {};
  /** The dealer's login answer and the last movement report, too large or too private for the storage. */
  readonly adminLocalStorage: { dealerLoginData?: DealerLogin; reportData?: unknown[] } = {};

  /** Counts the writes. What shows a stored value for long reads this too, and so follows it. */
  readonly writes = signal(0);
  /** Counts how often this tab emptied the storage; other tabs may do so too. */
  endings = 0;

  /** What the browser's storage has no room for: the settings of ten thousand vehicles. It ends with the page. */
  private readonly overflow = new Map<string, string>();
  private readonly parsed = new Map<string, { text: string; value: unknown }>();

  constructor() {
    addEventListener('storage', () => this.changed());
  }

  text<K extends TextKey>(key: K): Stored[K] | undefined {
    return this.stored(key) as Stored[K] | undefined;
  }

  /** A list or object; shared by all who read it, so change a copy. Unreadable text counts as absent. */
  data<K extends DataKey>(key: K): Stored[K] | undefined {
    const text = this.stored(key);
    if (!text) return undefined;
    const known = this.parsed.get(key);
    if (known?.text === text) return known.value as Stored[K];
    const value = parseJson<Stored[K]>(text);
    this.parsed.set(key, { text, value });
    return value;
  }

  write<K extends keyof Stored>(key: K, value: Stored[K]) {
    this.writeText(key, typeof value === 'string' ? value : JSON.stringify(value));
  }

  /** For values that the server sends as JSON text already. */
  writeText(key: keyof Stored, text: string) {
    this.overflow.delete(key);
    try {
      localStorage.setItem(key, text);
    } catch {
      localStorage.removeItem(key);
      this.overflow.set(key, text);
    }
    this.changed();
  }

  remove(key: keyof Stored) {
    this.overflow.delete(key);
    localStorage.removeItem(key);
    this.changed();
  }

  /**
   * Empties the local storage as a whole; a session is never taken apart key by key. The build that the browser has
   * seen is no part of a session.
   */
  clear() {
    const build = localStorage.getItem('TrackVersionYrw');
    localStorage.clear();
    if (build) localStorage.setItem('TrackVersionYrw', build);
    this.overflow.clear();
    this.parsed.clear();
    this.endings++;
    this.changed();
  }

  remembered<K extends keyof Remembered>(key: K): Remembered[K] | undefined {
    const text = sessionStorage.getItem(key);
    return text === null ? undefined : key === 'login' ? (text as Remembered[K]) : parseJson<Remembered[K]>(text);
  }

  remember<K extends keyof Remembered>(key: K, value: Remembered[K]) {
    sessionStorage.setItem(key, typeof value === 'string' ? value : JSON.stringify(value));
  }

  private stored(key: keyof Stored) {
    return this.overflow.get(key) ?? localStorage.getItem(key) ?? undefined;
  }

  private changed() {
    untracked(() => this.writes.update(n => n + 1));
  }
}

/** Servers send JSON text inside JSON in places; what cannot be read counts as absent. */
export function parseJson<T>(text: string | null | undefined): T | undefined {
  try {
    return text ? (JSON.parse(text) as T) : undefined;
  } catch {
    return undefined;
  }
}
