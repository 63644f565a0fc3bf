import type { EntryWithType } from '@app/components/books/entry';
import type { EntrySummary } from '@app/components/books/summary';
import type { Trip } from '@app/components/books/trip';
import { parseWholeNumber } from '@app/services/numbers';

/**
 * Report rows, as the servers send them. The durations declared in this file have the format
 * "days:hours:minutes:seconds".
 */

export interface EngineHoursRow {
  plateNo: string;
  date: string;
  engineHours: string;
  runningDuration: string;
  idleDuration: string;
  odometer: string;
}

export interface TripRow {
  /** Some servers send only the plate number. */
  vin?: string;
  plateNo: string;
  startTime: string;
  endTime: string;
  startAddress: string;
  stopAddress: string;
  /** "latitude,longitude" */
  startLocation: string;
  stopLocation: string;
  odometer: string;
  runningDuration: string;
  idleDuration: string;
}

export interface BehaviourRow {
  plateNo: string;
  operatorName: string;
  odometer: string;
  maxSpeed: number;
  overspeed: number;
  idle: number;
}

export interface StatusRow {
  'Plate No': string;
  Odometer: string;
  Begin: string;
  End: string;
  /** "latitude,longitude" */
  'Begin At': string;
  'End At': string;
  Stop: string;
  Towed: string;
  Running: string;
  Idle: string;
}

export interface OverspeedRow {
  plateNo: string;
  avg: number;
  max: number;
  min: number;
  duration: string;
  start: string;
  end: string;
}

export interface SpeedRow {
  plateNo: string;
  speed: number;
  timeStamp: string;
  dateStamp: string;
  operator: string;
  descripition: string;
  lat: string;
  lng: string;
}

export interface MovementRow {
  plateNo: string;
  speed: number;
  status: string;
  timeStamp: string;
  operatorName: string;
  emailAddress: string;
}

interface Sensor {
  name: string;
  min: string;
  max: string;
}

type SensorNumber = 1 | 2 | 3 | 4;

export type TemperatureRow = { PlateNo: string; TimeStamp: string } & {
  [N in SensorNumber as `TEMPERATURESENSOR${N}`]?: Sensor;
} & { [N in SensorNumber as `TEMPERATURESENSOR${N}value`]?: string };

export interface AcRow {
  plateNo: string;
  from: string;
  to: string;
  duration: string;
}

export interface DoorOpenRow {
  plateNo: string;
  timeStamp: string;
}

export interface DoorSummaryRow {
  plateNo: string;
  DoorStatus: string;
  timeDuration: string;
  startTimeStamp: string;
  endTimeStamp: string;
}

export interface DoorCountRow {
  plateNo: string;
  count: number;
}

export interface AlarmRow {
  plateNo: string;
  AlertType: string;
  status: string;
  startTime: string;
  endTime: string;
  duration: string;
}

export interface FuelRow {
  plateNo: string;
  date: string;
  consumePrice: string;
  odometer: string;
  fuelType: string;
  price: string;
  consumeQuantity: string;
  mileage: string;
}

export interface MaintenanceRow {
  plateno: string;
  currentOdometer: string;
  lastmaintenance: string;
  lastmaintenancetime: string;
  duekilometer: string;
  status: string;
}

export interface OdometerRow {
  date: string;
  odometer: string;
}

export interface AttendanceRow {
  studentName: string;
  plateNo: string;
  date: string;
  boarded: string;
  left: string;
}

/** A trip that overlaps the report period. Its income and expenses cover the whole trip, not just that period. */
export interface TripReportRow extends Trip {
  income: string;
  expense: string;
}

/** Expenses and income for a period. Some servers leave out the summary. */
export interface EntryReport {
  entries: EntryWithType[];
  summary?: EntrySummary;
}

/** A vehicle's total in one group, and the number of entries it's made up of. */
export type GroupRow = [vin: string, cost: string, entryCount: number];

/**
 * The vehicles in each group, the total for each group (income starts with "+"), and the overall figures by label, such
 * as "Profit" or "Loss".
 */
export type GroupReport = [
  details: Record<string, GroupRow[]>,
  totals: Record<string, string>,
  profit: Record<string, string>,
];

/** Adds up the number of entries for all vehicles in a group. Some servers send these numbers as strings. */
export const countEntries = (rows: readonly (readonly unknown[])[]) =>
  rows.reduce((sum, [, , entryCount]) => sum + parseWholeNumber(entryCount), 0);
