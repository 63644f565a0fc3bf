import type { LiveRecord } from '../live/live-record';
import type { AppSettings, CompanySettings, DashboardRequest, IoDefinition, SharedVehicle } from './login-response';

/**
 * The session's values, by storage key. Strings are stored as is, and everything else as JSON. Don't rename any keys:
 * users would lose the stored values and might be logged out.
 */
export interface Stored {
  corpId: string;
  /** The user's ID. In the parents' app, this is the parent's phone number. */
  userName: string;
  userId: string;
  companyId: string;
  companySuffix: string;
  login: 'true' | 'false';
  /** The login response, without the part that's in `staticIOData`. */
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
  /** "true" if the user has chosen a start page just for this device. Lasts until they log out. */
  ownStartPage: string;
  dashboardWebSocketData: DashboardRequest;
  /** The phone number that a new user is signing up with. */
  PhoneNumber: string;
  /** The account's current phone number, if it differs from the account ID. */
  changedNumber: string;
  entryPoint: string;
  AppName: string;
  esimremovemenu: string[];
  esimdashboardmenu: string[];
  zohoInvoice: string;
  /** The vehicle that the user selected on one screen, for the next screen to show. */
  selectedVin: LiveRecord;
  /** The customer whose vehicles a dealer looked at last. */
  selectedCompanyData: { companyId: string; companyName: string; userId: string };
  /** The shared vehicle that was opened last. For guests without a trip link, it's only in `selectedVin`. */
  trip: SharedVehicle;
  statusChanger: string;
  gridData: LiveRecord[];
  maxLength: string;
  gridDataLength: string;
  updateGridData: string;
  modalFilterData: LiveRecord[];
  /** The status of the dashboard tile that the user last clicked to open the grid, or "All". */
  filterActive: string;
  /** The vehicles behind the part of a chart that the user clicked. The grid then shows only these. */
  vinGridViewData: { type: 'Vin'; count: number; data: string[] };
  /** Places near a vehicle, by type of place. The actual storage key is the vehicle's VIN. */
  nearbyPlaces: Record<string, [unknown]>;
  /** Cached addresses, by VIN. */
  cacheAddress: Record<string, string>;
  pageSelector: string;
  /** "true" once the user has finished the dashboard's introduction. */
  delarIntro: string;
  exitPopup: 'true' | 'false';
  /** Hour of the day (0 to 23) when we last showed the notice about expired subscriptions. */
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
  /** Status labels for device models that have their own, by model and then by status. */
  TesqalCommandsData: Record<string, Record<string, string>>;
  /**
   * The last report that contained any data, as sent by the server. Reports with `staysInMemory` aren't stored here.
   */
  reportsData: object;
  /**
   * The plate number and route of the report in `reportsData`, e.g. "KA01AA0001/weekodometerreport". For the whole
   * fleet, the plate number is "null".
   */
  reportsAddress: string;
  /** The result of the last search for expiring subscriptions. */
  SubscriptionDatas: readonly object[];
  /** The rows of the last "Student Alert Report". */
  studentReportsData: readonly object[];
  /** The ID of the company's contact at the helpdesk. */
  requesterId: number;
  /** The ID and subject of the ticket that `/ticket-conversation` shows. */
  coversationId: string;
  subject: string;
  gridDataa: Record<string, unknown>[];
}

/** Values to store. Lists and objects can also be passed as JSON text, which is stored as is. */
export type StoredValues = { [K in keyof Stored]?: Stored[K] | string };

/** Values in the session storage that survive logging out. */
export interface Remembered {
  login: 'true' | 'false';
  rememberMe: { compName: string; corpid: string; checked: boolean };
  dealerrememberme: { dealercomp: string };
  /** When we last reloaded the app because part of it had failed to load, as a timestamp in milliseconds. */
  reloaded: number;
  /** Areas of the side menu that the user has collapsed. */
  foldedAreas: string[];
  /** The step reached for each company that the user has started creating in this tab but hasn't finished. */
  unfinishedCompanies: Partial<Record<string, string>>;
  /** Names that the user has entered for new companies. */
  enteredCompanyNames: Partial<Record<string, string>>;
}

type KeysOf<T, Kind> = { [K in keyof T]: T[K] extends Kind ? K : never }[keyof T];
export type TextKey = KeysOf<Stored, string>;
export type DataKey = Exclude<keyof Stored, TextKey>;
