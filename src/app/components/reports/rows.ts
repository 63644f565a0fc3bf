import type { EntryWithType } from '@app/components/books/entry';
import type { EntrySummary } from '@app/components/books/summary';
import type { Trip } from '@app/components/books/trip';
import { parseWholeNumber } from '@app/services/numbers';

/** Rows of the reports, as the servers send them. Durations are "days:hours:minutes:seconds". */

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

/** The expenses and incomes of a period. */
export interface EntryReport {
  entries: EntryWithType[];
  summary?: EntrySummary;
}

/** Total and number of a vehicle's entries in one group. */
export type GroupRow = [vin: string, cost: string, entryCount: number];

/** Vehicles by group, totals by group (incomes start with "+"), and the profit or loss as label and amount. */
export type GroupReport = [
  details: Record<string, GroupRow[]>,
  totals: Record<string, string>,
  profit: Record<string, string>,
];

/** Returns the number of entries of all vehicles. Some servers send the numbers as strings. */
export const countEntries = (rows: readonly (readonly unknown[])[]) =>
  rows.reduce((sum, [, , entryCount]) => sum + parseWholeNumber(entryCount), 0);
