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

/** Throttle interval for signal updates when individual vehicles change, in milliseconds. */
const updateInterval = 250;

/** In milliseconds. Enough for the largest time zone difference, or for a computer clock that's a day slow. */
const twoDays = 172_800_000;

/**
 * The live state of all vehicles that the user can see. Records are immutable: every change creates a new record, so
 * screens can compare records by identity. As vehicles report, the signals update at most four times a second, and not
 * at all while the page is in the background. `getRecord` always returns the latest state.
 */
@Injectable({ providedIn: 'root' })
export class LiveFleet implements LiveConsumer {
  private readonly session = inject(Session);

  private recordsByVin = new Map<string, LiveRecord>();
  /** The record that each vehicle's address belongs to, keyed by VIN. The vehicle may have moved a little since. */
  private readonly addressedRecords = new Map<string, LiveRecord>();
  /** When each vehicle's last report arrived, as a `monotonicNow()` time, keyed by VIN. */
  private readonly reportTimes = new Map<string, number>();
  /**
   * Incremented after `recordsByVin` changes. The map itself isn't a signal, so computed values and effects that use it
   * read this number in order to re-run.
   */
  private readonly version = signal(0);
  private lastUpdateAt = -Infinity;
  private updateTimer?: ReturnType<typeof setTimeout>;

  private latestCounts: StatusCount = { Total: 0 };
  /** Number of vehicles in each status, plus the `Total`. */
  readonly counts = signal(this.latestCounts);
  /** Whether we've received the whole fleet at least once in this session. */
  readonly loaded = signal(false);
  /**
   * When the last message about the fleet or one of its vehicles arrived, as a `monotonicNow()` time. 0 if there was
   * none.
   */
  lastMessageAt = 0;
  /** Like `lastMessageAt`, but by the system clock, so we can show the time to the user. */
  private lastMessageTimestamp = 0;
  /** When the newest data on the screen arrived, as a system clock timestamp. 0 if there is no data yet. */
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
   * Returns the current time to use for a vehicle: the computer's time, or the vehicle's last reported time if that's
   * later. The computer's clock may be slow, or in a different time zone from the servers. Doesn't read any signals, so
   * an effect that calls this won't re-run when the vehicle reports.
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

  /**
   * Finds a vehicle by its plate number, which other lists may store as a number. If there's no exact match, ignores
   * case, spaces, hyphens and underscores.
   */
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

  /**
   * Returns the VIN for a vehicle from another list. If that list has no VINs, looks the vehicle up by its plate
   * number.
   */
  findVin({ vin, plateNo }: { vin?: string; plateNo: string }) {
    return vin || this.findByPlate(plateNo)?.vin;
  }

  /**
   * Applies a message about the whole fleet or a single vehicle. Ignores updates for a single vehicle that isn't in the
   * fleet. If `requestedAt` is set to the `monotonicNow()` time of an HTTP request, vehicles that have reported since
   * then keep their newer record.
   */
  applyMessage({ liveDatas, statusCount }: LiveMessage, requestedAt = Infinity) {
    if (!liveDatas) return;
    if (statusCount) {
      this.replaceAll(liveDatas, Object.keys(statusCount), requestedAt);
      return;
    }
    const [receivedRecord] = Object.values(liveDatas);
    if (receivedRecord) this.applyReceivedRecord(receivedRecord);
  }

  /** Immediately shows a change made in the app. The next live message about the vehicle overwrites it. */
  updateVehicle(vin: string, change: Partial<LiveRecord>) {
    this.changeRecord(vin, change);
    this.updateSignals();
  }

  /** Stores the address we looked up for `vehicle`, unless the vehicle has moved on in the meantime. */
  setAddress(vehicle: LiveRecord, location: string) {
    const currentRecord = this.recordsByVin.get(vehicle.vin);
    if (!currentRecord || !isSamePosition(currentRecord, vehicle)) return;
    this.addressedRecords.set(vehicle.vin, { ...vehicle, location });
    this.changeRecord(vehicle.vin, { location });
  }

  clear() {
    this.recordsByVin = new Map();
    this.addressedRecords.clear();
    this.reportTimes.clear();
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

  private replaceAll(liveDatas: Record<string, LiveRecord | null>, serverStatuses: string[], requestedAt: number) {
    const receivedRecords = Object.values(liveDatas).filter(record => !!record);
    warnAboutMissingKeys(receivedRecords, ['plateNo', 'status', 'latitude', 'longitude']);
    const cachedAddresses = this.session.getData('cacheAddress');
    const newRecords = new Map<string, LiveRecord>();
    for (const [vin, receivedRecord] of Object.entries(liveDatas)) {
      if (!receivedRecord) continue;
      const hasReportedSince = (this.reportTimes.get(vin) ?? 0) > requestedAt;
      const newerRecord = hasReportedSince && this.recordsByVin.get(vin);
      if (newerRecord) {
        newRecords.set(vin, newerRecord);
        continue;
      }
      receivedRecord.location = cachedAddresses?.[vin] ?? receivedRecord.location;
      newRecords.set(vin, normalizeInPlace(receivedRecord, this.findAddress(receivedRecord, vin)));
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
    this.reportTimes.set(vin, this.lastMessageAt);
    const address = this.findAddress(receivedRecord, vin);
    this.replaceRecord(previousRecord, normalizeInPlace(receivedRecord, address));
  }

  /**
   * Returns the address from the message. If there is none, falls back to the known address, provided the vehicle is
   * still close to it.
   */
  private findAddress(receivedRecord: LiveRecord, vin: string) {
    if (receivedRecord.location) {
      this.addressedRecords.set(vin, receivedRecord);
      return receivedRecord.location;
    }
    const addressedRecord = this.addressedRecords.get(vin);
    const isStillThere = addressedRecord && isSamePosition(receivedRecord, addressedRecord);
    return isStillThere ? addressedRecord.location : undefined;
  }

  private changeRecord(vin: string, change: Partial<LiveRecord>) {
    const previousRecord = this.recordsByVin.get(vin);
    if (previousRecord) this.replaceRecord(previousRecord, { ...previousRecord, ...change });
  }

  /**
   * Replaces a record and updates the counts. Screens are notified once `updateInterval` has passed since the last
   * update.
   */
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

/**
 * Whether two positions are within 100 metres of each other. GPS readings drift a little even when a vehicle is parked.
 */
export const isSamePosition = (a: LiveRecord, b: LiveRecord) =>
  calculateRadius(a.latitude, a.longitude, b.latitude, b.longitude) <= 100;

/**
 * Cleans up a record from the server: converts the odometer from metres to kilometres and the position to numbers, and
 * replaces empty values with `undefined`. A missing odometer becomes `NaN`. Changes the record in place, because
 * copying ten thousand records would be slow. Pass the vehicle's `address` if it's already known. Otherwise, the record
 * keeps its own `location`.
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
 * Counts vehicles by status. Includes all `serverStatuses`, even those without vehicles. Vehicles without a status only
 * count towards the total.
 */
function countStatuses(serverStatuses: string[], records: Iterable<LiveRecord>): StatusCount {
  const counts: StatusCount = {};
  let total = 0;
  for (const { status } of records) {
    if (status) counts[status] = (counts[status] ?? 0) + 1;
    total++;
  }
  // The status bar shows the statuses in the order of these keys.
  const statuses = [...serverStatuses, ...Object.keys(counts).sort()];
  return { ...Object.fromEntries(statuses.map(status => [status, counts[status] ?? 0])), Total: total };
}
