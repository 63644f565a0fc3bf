import type { LiveRecord } from '../live/live-record';

/** Describes the sensor or switch that is connected to one input of a device. */
export interface IoDefinition {
  io: string;
  ioname: string;
  min?: string;
  max?: string;
  unit?: string;
  [more: string]: unknown;
}

/** The vehicle of a shared trip. */
export interface SharedVehicle extends LiveRecord {
  tripid?: string;
  tripstartdate?: string;
  /** The account that shares the vehicle. */
  userName: string;
  staticIODatas: Record<string, IoDefinition[]>;
}

export interface AppSettings {
  pollingDuration: number;
  liveTrackingDelay: number;
  /** Status → colour, one record for each status, in the order in which the screens show them. */
  statusColor?: Record<string, string>[];
  GoogleMapKey?: string;
  /** Edition → its latest version in the app stores. */
  appComVersion?: Record<string, number | string>;
}

/** Fields marked "JSON text" are JSON in a string. They are stored unchanged. */
export interface CompanySettings {
  initialPage: string;
  /** JSON text of `AppSettings`. */
  applicationSettings: string;
  logo: string;
  entryPoint: string;
  /** JSON text: the map kinds the company may use. */
  mapAllowed: string;
  /** JSON text: the menu names and rights of the user. */
  mainmenu: string;
  /** JSON text: vehicle kind → its card actions. */
  cardmenu?: string | null;
  mapview: string;
  /** JSON text: device model → its commands. */
  CommandsData: string;
  changedNumber?: string;
}

/** The actions on a vehicle, for companies without a card menu of their own. */
export const defaultActions = [
  'Live Track',
  'Track History',
  'Reports',
  'Nearby',
  'Alerts',
  'GeoFence',
  'Detail View',
  'Immobilize',
  'Settings',
  'Share',
  'Link',
  'Navigation',
  'Trip',
];

/** The response to a successful login. After a refusal, the server sends a shorter list. */
export type LoginResponse = [{ staticIODatas?: Record<string, IoDefinition[]> | null } | null, CompanySettings];

/** Message to the live socket that requests all vehicles of a company, or one of them. */
export interface DashboardRequest {
  companyID: string;
  branchID: string;
  emailId: string;
  Check: boolean;
  entryPoint: string;
  pollingDuration?: number;
  mode: 'dashboardData' | 'liveTrackConnect' | 'liveTrackDisConnect';
  dashboardVin: string;
  defaultInterval: number;
  delay: number;
  make: string;
  model: string;
  ImeiNo: string;
}

/** A tracking device of a dealer. A field without a value holds "---". */
export interface InventoryDevice {
  imeiNo: string;
  simcardNo: string;
  additional_simcard1: string;
  plateNo: string;
  vin: string;
  icon: string;
  /** The customer who has bought the device; empty while it is in stock. */
  companyId: string;
  warrantyExpiryDate: string;
  serverTimeStamp: string;
  /** The `companySuffix` of the dealer who has the device. */
  currentAgency: string;
}

export const assetLists = ['All', 'Online', 'Offline', 'Stocks', 'Expiry'] as const;
export type AssetList = (typeof assetLists)[number];
export type Assets = Record<AssetList, InventoryDevice[]>;

/** The response to a dealer's successful login. */
export interface DealerLogin {
  companyId: string;
  companyName: string;
  /** Part of the ids of the dealer's companies, stock and lists. */
  companySuffix: string;
  userId: string;
  logo?: string;
  /** JSON text: the names of the dealer's menu entries. */
  mainmenu: string;
  /** JSON text: the entries of `mainmenu` that one edition hides. */
  esimremovemenu?: string;
  /** JSON text: the pages to which the eSIM dashboard links. */
  esimdashboardmenu?: string;
  /** "0" skips the invoice step of eSIM requests. */
  zohoInvoice?: number | string;
  /** The dealer's devices at the time of the login; the server decides which list a device is in. */
  assets: Assets;
}
