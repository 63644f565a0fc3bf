import type { LiveRecord } from '../live/live-record';

/** What is wired to one input of a vehicle's device. */
export interface IoDefinition {
  io: string;
  ioname: string;
  min?: string;
  max?: string;
  unit?: string;
  [more: string]: unknown;
}

/** What the server tells of the vehicle of a shared trip. */
export interface SharedVehicle extends LiveRecord {
  tripid?: string;
  tripstartdate?: string;
  /** The account that shares it. */
  userName: string;
  staticIODatas: Record<string, IoDefinition[]>;
}

export interface AppSettings {
  pollingDuration: number;
  liveTrackingDelay: number;
  /** In the order in which the screens show the statuses, each with its colour. */
  statusColor?: Record<string, string>[];
  GoogleMapKey?: string;
  /** Edition → its version in the app stores. */
  appComVersion?: Record<string, number | string>;
}

/** Fields marked "JSON text" arrive as text inside the JSON answer and are stored as they come. */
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

/** What can be done with a vehicle where the company has no card menu. */
export const usualActions = [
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

/** The answer to a login that was accepted; a shorter list means a refusal. */
export type LoginResponse = [{ staticIODatas?: Record<string, IoDefinition[]> | null } | null, CompanySettings];

/** Asks the live socket for all vehicles of a company, or for one of them. */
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
  /** The customer that holds it; none while it is in stock. */
  companyId: string;
  warrantyExpiryDate: string;
  serverTimeStamp: string;
  /** The suffix of the dealer that holds it. */
  currentAgency: string;
}

export const assetLists = ['All', 'Online', 'Offline', 'Stocks', 'Expiry'] as const;
export type AssetList = (typeof assetLists)[number];

/** The answer to a dealer login that was accepted. */
export interface DealerLogin {
  companyId: string;
  companyName: string;
  /** Names the dealer's companies, stock and lists. */
  companySuffix: string;
  userId: string;
  logo?: string;
  /** JSON text, like the two below: the menu names of the dealer. */
  mainmenu: string;
  /** JSON text: what one edition leaves out of them. */
  esimremovemenu?: string;
  esimdashboardmenu?: string;
  /** "0" turns the invoice step of eSIM requests off. */
  zohoInvoice?: number | string;
  /** The dealer's devices at the time of the login; the server decides which list a device is in. */
  assets: Record<AssetList, InventoryDevice[]>;
}
