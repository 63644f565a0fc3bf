import type { LiveRecord } from '../live/live-record';

/** A sensor or switch that's connected to one of a device's inputs. */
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
  /** One record per status, which maps the status to its colour. The dashboards show the statuses in this order. */
  statusColor?: Record<string, string>[];
  GoogleMapKey?: string;
  /** The latest version in the app stores, by edition. */
  appComVersion?: Record<string, number | string>;
}

/**
 * A company's settings, as sent in the login response. Fields marked "JSON text" are strings that contain JSON. We
 * store them unchanged.
 */
export interface CompanySettings {
  initialPage: string;
  /** JSON text of `AppSettings`. */
  applicationSettings: string;
  logo: string;
  entryPoint: string;
  /** JSON text: the types of map that the company may use. */
  mapAllowed: string;
  /** JSON text: the names of the user's menu entries and other rights. */
  mainmenu: string;
  /** JSON text: the actions on a vehicle's card, by kind of vehicle. */
  cardmenu?: string | null;
  mapview: string;
  /** JSON text: the commands for each device model. */
  CommandsData: string;
  changedNumber?: string;
}

/** Default vehicle actions, used if a company's card menu is missing or invalid. */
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

/** The response to a successful login. If the server refuses the login, it sends `null` or a shorter list. */
export type LoginResponse = [{ staticIODatas?: Record<string, IoDefinition[]> | null } | null, CompanySettings];

/**
 * A message to the live socket. Requests the vehicles that the user can see, or starts or stops following a single one.
 */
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

/** A dealer's tracking device. Servers send "---" for most missing values. */
export interface InventoryDevice {
  imeiNo: string;
  simcardNo: string;
  additional_simcard1: string;
  plateNo: string;
  vin: string;
  icon: string;
  /** The customer who bought the device. Missing while the device is in stock. */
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
  /** Identifies the dealer in many requests, usually as `suffix`. */
  companySuffix: string;
  userId: string;
  logo?: string;
  /** JSON text: the names of the dealer's menu entries. */
  mainmenu: string;
  /** JSON text: the entries of `mainmenu` to hide. Only one edition hides them. */
  esimremovemenu?: string;
  /** JSON text: the pages that the "Esim Menus" page links to. */
  esimdashboardmenu?: string;
  /** If this is 0, we don't offer to create an invoice after an eSIM request. Invoicing is enabled by default. */
  zohoInvoice?: number | string;
  /** The dealer's devices at login. The server decides which lists each device belongs to. */
  assets: Assets;
}
