import type { Position } from '../phone/position';

export const statuses = [
  'Running',
  'Idle',
  'Stop',
  'Overspeed',
  'No Transmission',
  'Yet_to_transmit',
  'Online',
  'Towed',
] as const;
export type Status = (typeof statuses)[number];

/** An on/off reading, such as the ignition or a digital input. The format varies between devices. */
type Switch = 'ON' | 'OFF' | 'true' | 'false' | '1' | boolean | null;

/** A vehicle's live state, as sent by the server and cleaned up by `normalizeInPlace`. */
export interface LiveRecord {
  vin: string;
  plateNo: string;
  imeiNo: string;
  /** `make` and `model` describe the tracking device, not the vehicle. */
  make: string;
  model: string;
  /** Kind of vehicle, such as `CAR` or `REFRIGERATOR`. The keys of `vehicleModel` are the known kinds. */
  icon: string;
  status: Status;
  latitude: number;
  longitude: number;
  timeStamp: string;
  lastUpdDate: string;
  locationTimeStamp?: string;
  /** How long the vehicle has been in its current status, in hours and minutes, e.g. "00:07". */
  timeDifference?: string;
  /** In km/h. */
  speed: number;
  /** In kilometres. Servers send metres, which `normalizeInPlace` converts. */
  odometer: number;
  finalOdometer?: number;
  /** Distance since the last report, in kilometres. */
  distTrav?: number;
  engineHours?: string;
  finalEngineValue?: string;
  engineId?: Switch;
  gps?: number;
  gsmSignalStrength?: number;
  batteryvoltage?: Switch;
  powerSupplyVoltage?: 'ON' | 'OFF' | null;
  digitalInput1?: Switch;
  digitalInput2?: Switch;
  digitalInput3?: Switch;
  digitalInput4?: Switch;
  /**
   * 0 is off, 1 is on. Values such as "13" list the events being watched, with one digit for each (see
   * `parseWatchmode`).
   */
  watchmode?: number | string;
  /** 1 while the vehicle is immobilized. */
  lockstatus?: number;
  warrantyExpiryDate?: string;
  warrantyExpiry?: boolean;
  isTempSensor?: boolean;
  /** In °C. */
  temprature1Val?: number | string;
  temprature2Val?: number | string;
  /** The vehicle's address. If the server doesn't send one, it stays missing until the app looks it up. */
  location?: string;
  /** Set to `'liveTracking'` by the screen that follows the vehicle. */
  type?: 'liveTracking' | 'trackhistory';
}

export const getPosition = ({ latitude: lat, longitude: lng }: LiveRecord): Position => ({ lat, lng });

/** Whether the position is known. New devices may not have sent one yet. */
export const hasPosition = ({ latitude, longitude }: LiveRecord) => !!latitude && !!longitude;
export const noPositionText = 'No position yet';

export type StatusCount = Record<string, number>;

/**
 * Live records, keyed by VIN. `LiveFleet` treats a message with a `statusCount` as the whole fleet, and one without it
 * as an update for a single vehicle.
 */
export interface LiveMessage {
  liveDatas?: Record<string, LiveRecord | null> | null;
  statusCount?: StatusCount | null;
}
