import type { LiveRecord } from '../live/live-record';
import type { AppSettings, CompanySettings, DashboardRequest, IoDefinition, SharedVehicle } from './login-response';

/**
 * Every key of the browser's storage, as it stands there. Texts are stored as they are, lists and objects as
 * JSON text. A renamed key would end the sessions of all who are logged in.
 */
export interface Stored {
  corpId: string;
  /** The user's id; in the parent edition the parent's phone number. */
  userName: string;
  userId: string;
  companyId: string;
  companySuffix: string;
  login: 'true' | 'false';
  /** The answer to the login, without what stands in `staticIOData`. */
  loginData: [object, CompanySettings];
  mainMenu: string[];
  appSettings: AppSettings;
  map: string;
  mapAllowed: string[];
  commandsData: Record<string, Record<string, string | string[]>>;
  staticIOData: Record<string, IoDefinition[]>;
  companyLogo: string;
  /** "FMS" for whoever came from the fleet management system. */
  fmslogin: string;
  fmslogo: string;
  inItPage: string;
  /** "true" once the start page was chosen on this device, for as long as the session lasts. */
  ownStartPage: string;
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
  /** The customer whose vehicles a dealer is looking at. */
  selectedCompanyData: { companyId: string; companyName: string; userId: string };
  /** The vehicle of the shared trip that was opened last, as the server told of it. */
  trip: SharedVehicle;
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
  /** Each vehicle has its own under its VIN in place of this name: what was last found around it, by kind of place. */
  nearbyPlaces: Record<string, [unknown]>;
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
  /** The answer to the last report, as the server sent it. */
  reportsData: object;
  /** The vehicle and the report that it belongs to, as in the result's address. */
  reportsAddress: string;
  /** The answer to the last search for subscriptions that end. */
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

/** A value is stored as it is when it is a text, else as JSON. */
export type StoredValues = { [K in keyof Stored]?: Stored[K] | string };

/** Keys of the session storage, which outlive a log-out. */
export interface Remembered {
  login: 'true' | 'false';
  rememberMe: { compName: string; corpid: string; checked: boolean };
  dealerrememberme: { dealercomp: string };
  /** When the app last loaded itself anew, in milliseconds. */
  reloaded: number;
  /** Of the side menu. */
  foldedAreas: string[];
  /** Companies that still lack users, and how far each has come. */
  unfinishedCompanies: Partial<Record<string, string>>;
}

type KeysOf<T, Kind> = { [K in keyof T]: T[K] extends Kind ? K : never }[keyof T];
export type TextKey = KeysOf<Stored, string>;
export type DataKey = Exclude<keyof Stored, TextKey>;
