import type { LiveRecord } from '../live/live-record';
import type { AppSettings, CompanySettings, DashboardRequest, IoDefinition, SharedVehicle } from './login-response';

/**
 * All keys of the browser's local storage. Strings are stored unchanged, lists and objects as JSON text. Renaming a key
 * would log out all users.
 */
export interface Stored {
  corpId: string;
  /** The user's ID. In the parents' app, this is the parent's phone number. */
  userName: string;
  userId: string;
  companyId: string;
  companySuffix: string;
  login: 'true' | 'false';
  /** The response to the login, without the part that is in `staticIOData`. */
  loginData: [object, CompanySettings];
  mainMenu: string[];
  appSettings: AppSettings;
  map: string;
  mapAllowed: string[];
  commandsData: Record<string, Record<string, string | string[]>>;
  staticIOData: Record<string, IoDefinition[]>;
  companyLogo: string;
  /** "FMS" if the side menu shows `fmslogo`, the edition's own logo, in place of `companyLogo`. */
  fmslogin: string;
  fmslogo: string;
  inItPage: string;
  /** "true" if the user has chosen a start page in this session. */
  ownStartPage: string;
  dashboardWebSocketData: DashboardRequest;
  /** The phone number with which a visitor signs up, because it isn't registered for any company yet. */
  PhoneNumber: string;
  /** The phone number that is now registered for the account, if it differs from the account's id. */
  changedNumber: string;
  entryPoint: string;
  AppName: string;
  esimremovemenu: string[];
  esimdashboardmenu: string[];
  zohoInvoice: string;
  /** The vehicle chosen on one screen for the next. */
  selectedVin: LiveRecord;
  /** The customer whose vehicles a dealer is looking at. */
  selectedCompanyData: { companyId: string; companyName: string; userId: string };
  /** The vehicle of the shared trip that was opened last. */
  trip: SharedVehicle;
  statusChanger: string;
  gridData: LiveRecord[];
  maxLength: string;
  gridDataLength: string;
  updateGridData: string;
  modalFilterData: LiveRecord[];
  /** The status that a dashboard opened the grid with. */
  filterActive: string;
  /** The vehicles in the part of a chart that the user clicked. The grid shows only these. */
  vinGridViewData: { type: 'Vin'; count: number; data: string[] };
  /** Places near a vehicle, by kind of place. The actual key in the storage is the vehicle's VIN. */
  nearbyPlaces: Record<string, [unknown]>;
  /** VIN → address text. */
  cacheAddress: Record<string, string>;
  pageSelector: string;
  /** "true" once the dashboard's introduction was read. */
  delarIntro: string;
  exitPopup: 'true' | 'false';
  /** The hour of the day (0 to 23) at which the last notice about expired subscriptions opened. */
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
  /** The response to the last report. */
  reportsData: object;
  /** The vehicle and the name of the report in `reportsData`, as in the URL of its page. */
  reportsAddress: string;
  /** The result of the last search for expiring subscriptions. */
  SubscriptionDatas: readonly object[];
  /** The rows of the last report of messages to parents. */
  studentReportsData: readonly object[];
  /** The company's number at the helpdesk. */
  requesterId: number;
  /** The ticket whose conversation was opened last, and its subject. */
  coversationId: string;
  subject: string;
  gridDataa: Record<string, unknown>[];
}

/** Values to store. A string is stored unchanged, also for keys of lists and objects: it is JSON text then. */
export type StoredValues = { [K in keyof Stored]?: Stored[K] | string };

/** Keys of the session storage. Their values stay after a log-out. */
export interface Remembered {
  login: 'true' | 'false';
  rememberMe: { compName: string; corpid: string; checked: boolean };
  dealerrememberme: { dealercomp: string };
  /** When the app last reloaded itself, as a timestamp in milliseconds. */
  reloaded: number;
  /** Areas of the side menu that the user has collapsed. */
  foldedAreas: string[];
  /** Companies whose setup isn't complete, with the step that was reached. */
  unfinishedCompanies: Partial<Record<string, string>>;
  /** Names that the user has entered for new companies. */
  enteredCompanyNames: Partial<Record<string, string>>;
}

type KeysOf<T, Kind> = { [K in keyof T]: T[K] extends Kind ? K : never }[keyof T];
export type TextKey = KeysOf<Stored, string>;
export type DataKey = Exclude<keyof Stored, TextKey>;
