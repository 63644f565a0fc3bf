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

/** The state of a switch, such as the ignition or an input. Devices write it in different ways. */
type Switch = 'ON' | 'OFF' | 'true' | 'false' | '1' | boolean | null;

/** The live state of one vehicle, as the server sends it. */
export interface LiveRecord {
  vin: string;
  plateNo: string;
  imeiNo: string;
  /** Brand and model of the device, not of the vehicle. */
  make: string;
  model: string;
  /** Kind of vehicle, in upper case: CAR, BUS, REFRIGERATOR … */
  icon: string;
  status: Status;
  latitude: number;
  longitude: number;
  timeStamp: string;
  lastUpdDate: string;
  locationTimeStamp?: string;
  /** Hours and minutes. */
  timeDifference?: string;
  /** km/h */
  speed: number;
  /** In kilometres. Servers send metres, which `normalizeInPlace` converts. */
  odometer: number;
  finalOdometer?: number;
  /** Kilometres. */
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
  /** 0 is off, 1 is on. Each further digit represents a kind of event that is watched. */
  watchmode?: number | string;
  /** 1 while the vehicle is immobilized. */
  lockstatus?: number;
  warrantyExpiryDate?: string;
  warrantyExpiry?: boolean;
  isTempSensor?: boolean;
  /** °C */
  temprature1Val?: number | string;
  temprature2Val?: number | string;
  /** The address, filled in by the app. */
  location?: string;
  /** Set by the screen that follows or replays the vehicle. */
  type?: 'liveTracking' | 'trackhistory';
}

export const getPosition = ({ latitude: lat, longitude: lng }: LiveRecord): Position => ({ lat, lng });

/** Whether the position is known. New devices may not have sent one yet. */
export const hasPosition = ({ latitude, longitude }: LiveRecord) => !!latitude && !!longitude;
export const noPositionText = 'No position yet';

export type StatusCount = Record<string, number>;

/** A message about the whole fleet, or about a single vehicle if it has no `statusCount`. */
export interface LiveMessage {
  liveDatas?: Record<string, LiveRecord | null> | null;
  statusCount?: StatusCount | null;
}
