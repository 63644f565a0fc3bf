import { computed, inject, Injectable, signal } from '@angular/core';
import { LiveMessage, LiveRecord, StatusCount } from './live-record';
import { parseDateTime } from '../dates';
import { hasValue } from '../missing-values';
import { calculateRadius } from '../maps/geometry';
import { removeThousandsSeparators } from '../numbers';
import { normalizeName } from '../normalize-name';
import { Session } from '../session/session';
import { monotonicNow } from '../monotonic-clock';
import { warnAboutMissingKeys } from '../server/response-warnings';
import { getVehicleKind } from './vehicle-outlines';
import { LiveConsumer } from './websocket.service';

/** Milliseconds between two updates of the signals, regardless of how many vehicles report in that time. */
const updateInterval = 250;

/** In milliseconds. Covers the largest difference between time zones, and computers whose clock is a day slow. */
const twoDays = 172_800_000;

/**
 * The live state of all vehicles of the company. Records are immutable: a new state is a new record, so screens can
 * compare records by identity. The signals are updated at most four times a second, and not while the page is in the
 * background. Calling `getRecord` always returns the latest state.
 */
@Injectable({ providedIn: 'root' })
export class LiveFleet implements LiveConsumer {
  private readonly session = inject(Session);

  private recordsByVin = new Map<string, LiveRecord>();
  /**
   * Incremented after changes to `recordsByVin`. The map isn't a signal, so computed values and effects that use it
   * read this number to run again.
   */
  private readonly version = signal(0);
  private lastUpdateAt = -Infinity;
  private updateTimer?: ReturnType<typeof setTimeout>;

  private latestCounts: StatusCount = { Total: 0 };
  /** Number of vehicles by status. */
  readonly counts = signal(this.latestCounts);
  /** Whether a full message has arrived since the session began. */
  readonly loaded = signal(false);
  /** When the last message about this fleet arrived, as a `monotonicNow()` time. */
  lastMessageAt = 0;
  /** When the last message about this fleet arrived, as a timestamp of the system clock. */
  private lastMessageTimestamp = 0;
  /**
   * When the latest message arrived whose data the screens already show, as a timestamp of the system clock. 0 if there
   * was none.
   */
  readonly updatedAt = signal(0);
  readonly records = computed(() => {
    this.version();
    return [...this.recordsByVin.values()];
  });

  constructor() {
    document.addEventListener('visibilitychange', () => this.updateSignals());
  }

  getRecord(vin: string): LiveRecord | undefined {
    this.version();
    return this.recordsByVin.get(vin);
  }

  /**
   * Returns the current time for a vehicle: the computer's time, or the last reported time if that is later, because
   * the computer may be slow or in another time zone than the servers. Reads no signal, so an effect that calls this
   * doesn't run again when the vehicle reports.
   */
  getVehicleTime(vin?: string) {
    const { timeStamp, lastUpdDate } = this.recordsByVin.get(vin ?? '') ?? {};
    const reportedTimes = [timeStamp, lastUpdDate].map(time => parseDateTime(time).getTime());
    const now = Date.now();
    // Ignore times more than two days ahead: they come from devices whose clock is wrong.
    const plausibleTimes = reportedTimes.filter(time => time < now + twoDays);
    return new Date(Math.max(now, ...plausibleTimes));
  }

  wsResponse(message: LiveMessage) {
    this.applyMessage(message);
  }

  /** Finds a vehicle by its plate number, which other lists may write as a number or with other spaces and hyphens. */
  findByPlate(plateNo: unknown) {
    const exactPlateNo = String(plateNo ?? '');
    const normalizedPlateNo = normalizeName(exactPlateNo);
    if (!normalizedPlateNo) return undefined;
    const vehicles = this.records();
    return (
      vehicles.find(vehicle => vehicle.plateNo === exactPlateNo) ??
      vehicles.find(vehicle => normalizeName(vehicle.plateNo) === normalizedPlateNo)
    );
  }

  /** Returns the VIN of a vehicle in another list. If the list has no VINs, finds the vehicle by its plate number. */
  findVin({ vin, plateNo }: { vin?: string; plateNo: string }) {
    return vin || this.findByPlate(plateNo)?.vin;
  }

  /** Applies a message about all vehicles or about a single one, which is ignored if it isn't in the fleet. */
  applyMessage({ liveDatas, statusCount }: LiveMessage) {
    if (!liveDatas) return;
    if (statusCount) {
      this.replaceAll(liveDatas, Object.keys(statusCount));
      return;
    }
    const [receivedRecord] = Object.values(liveDatas);
    if (receivedRecord) this.applyReceivedRecord(receivedRecord);
  }

  /** Shows a change that was made in the app immediately. The next message from the server overwrites it. */
  updateVehicle(vin: string, change: Partial<LiveRecord>) {
    this.changeRecord(vin, change);
    this.updateSignals();
  }

  /** Adds the address that was looked up for a record, unless the vehicle has moved away since. */
  setAddress(vehicle: LiveRecord, location: string) {
    const currentRecord = this.recordsByVin.get(vehicle.vin);
    if (currentRecord && isSamePosition(currentRecord, vehicle)) this.changeRecord(vehicle.vin, { location });
  }

  clear() {
    this.recordsByVin = new Map();
    this.latestCounts = { Total: 0 };
    this.loaded.set(false);
    this.lastMessageAt = 0;
    this.lastMessageTimestamp = 0;
    this.updateSignals();
  }

  private recordMessageTime() {
    this.lastMessageAt = monotonicNow();
    this.lastMessageTimestamp = Date.now();
  }

  private replaceAll(liveDatas: Record<string, LiveRecord | null>, serverStatuses: string[]) {
    const receivedRecords = Object.values(liveDatas).filter(record => !!record);
    warnAboutMissingKeys(receivedRecords, ['plateNo', 'status', 'latitude', 'longitude']);
    const cachedAddresses = this.session.getData('cacheAddress');
    const newRecords = new Map<string, LiveRecord>();
    for (const [vin, receivedRecord] of Object.entries(liveDatas)) {
      if (!receivedRecord) continue;
      const address = cachedAddresses?.[vin] ?? this.findAddress(receivedRecord, vin);
      newRecords.set(vin, normalizeInPlace(receivedRecord, address));
    }
    this.recordsByVin = newRecords;
    this.recordMessageTime();
    this.latestCounts = countStatuses(serverStatuses, this.recordsByVin.values());
    this.loaded.set(true);
    this.updateSignals();
  }

  private applyReceivedRecord(receivedRecord: LiveRecord) {
    const { vin } = receivedRecord;
    const previousRecord = this.recordsByVin.get(vin);
    if (!previousRecord) return;
    this.recordMessageTime();
    const address = this.findAddress(receivedRecord, vin);
    this.replaceRecord(previousRecord, normalizeInPlace(receivedRecord, address));
  }

  /** Returns the address in the message, if any, or the address that is already known if the vehicle hasn't moved. */
  private findAddress(receivedRecord: LiveRecord, vin: string) {
    if (receivedRecord.location) return receivedRecord.location;
    const previousRecord = this.recordsByVin.get(vin);
    if (!previousRecord?.location) return undefined;
    return isSamePosition(receivedRecord, previousRecord) ? previousRecord.location : undefined;
  }

  private changeRecord(vin: string, change: Partial<LiveRecord>) {
    const previousRecord = this.recordsByVin.get(vin);
    if (previousRecord) this.replaceRecord(previousRecord, { ...previousRecord, ...change });
  }

  /** Replaces a record and updates the counts. Screens are notified at the end of the current `updateInterval`. */
  private replaceRecord(previousRecord: LiveRecord, newRecord: LiveRecord) {
    this.recordsByVin.set(newRecord.vin, newRecord);
    if (newRecord.status !== previousRecord.status) {
      const counts = { ...this.latestCounts };
      if (previousRecord.status) counts[previousRecord.status]--;
      if (newRecord.status) counts[newRecord.status] = (counts[newRecord.status] ?? 0) + 1;
      this.latestCounts = counts;
    }
    const nextUpdateAt = this.lastUpdateAt + updateInterval;
    this.updateTimer ??= setTimeout(() => this.updateSignals(), nextUpdateAt - performance.now());
  }

  private updateSignals() {
    clearTimeout(this.updateTimer);
    this.updateTimer = undefined;
    if (document.hidden) return;
    this.lastUpdateAt = performance.now();
    this.updatedAt.set(this.lastMessageTimestamp);
    this.counts.set(this.latestCounts);
    this.version.update(version => version + 1);
  }
}

/** Whether two positions are within 100 metres. GPS positions vary a little even if the vehicle doesn't move. */
export const isSamePosition = (a: LiveRecord, b: LiveRecord) =>
  calculateRadius(a.latitude, a.longitude, b.latitude, b.longitude) <= 100;

/**
 * Normalizes a record from the server: converts the odometer from metres to kilometres and the position to numbers, and
 * replaces empty values by `undefined`. A missing odometer becomes `NaN`. Changes the record in place, because copying
 * ten thousand records would be slow. `address` is the known address of the vehicle. Without it, the record keeps its
 * own `location`.
 */
export function normalizeInPlace(record: LiveRecord, address = record.location) {
  const fields = record as unknown as Record<string, unknown>;
  for (const name in fields) if (!hasValue(fields[name])) fields[name] = undefined;
  for (const name of ['latitude', 'longitude'] as const) {
    if (record[name] !== undefined) record[name] = Number(record[name]);
  }
  const odometerInMetres = parseInt(removeThousandsSeparators(String(record.odometer)), 10);
  record.odometer = odometerInMetres / 1000;
  record.location = address;
  record.plateNo = String(record.plateNo ?? '');
  if (record.icon) record.icon = getVehicleKind(String(record.icon));
  return record;
}

/**
 * Counts the vehicles by status. The result contains all `serverStatuses`, also those without vehicles. Vehicles
 * without a status only count towards the total.
 */
function countStatuses(serverStatuses: string[], records: Iterable<LiveRecord>): StatusCount {
  const counts: StatusCount = {};
  let total = 0;
  for (const { status } of records) {
    if (status) counts[status] = (counts[status] ?? 0) + 1;
    total++;
  }
  // The order of the keys is the order in which the screens show the statuses.
  const statuses = [...serverStatuses, ...Object.keys(counts).sort()];
  return { ...Object.fromEntries(statuses.map(status => [status, counts[status] ?? 0])), Total: total };
}
