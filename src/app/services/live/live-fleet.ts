import { computed, inject, Injectable, signal } from '@angular/core';
import { LiveMessage, LiveRecord, StatusCount } from './live-record';
import { parseDateTime } from '../dates';
import { hasValue } from '../missing-values';
import { calculateRadius } from '../maps/geometry';
import { removeThousandsSeparators } from '../numbers';
import { normalizeName } from '../normalize-name';
import { Session } from '../session/session';
import { monotonicNow } from '../monotonic-clock';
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

  private byVin = new Map<string, LiveRecord>();
  private readonly version = signal(0);
  private lastUpdateAt = -Infinity;
  private updateTimer?: ReturnType<typeof setTimeout>;

  private latestCounts: StatusCount = { Total: 0 };
  /** Number of vehicles by status. */
  readonly counts = signal(this.latestCounts);
  /** Whether a full message has arrived since the session began. */
  readonly loaded = signal(false);
  /** When the last message about this fleet arrived, by `monotonicNow`. */
  lastMessageAt = 0;
  /** The same time as a timestamp, for display. */
  private lastMessageTimestamp = 0;
  readonly updated = signal(0);
  readonly records = computed(() => (this.version(), [...this.byVin.values()]));

  constructor() {
    document.addEventListener('visibilitychange', () => this.updateSignals());
  }

  getRecord(vin: string): LiveRecord | undefined {
    this.version();
    return this.byVin.get(vin);
  }

  /**
   * Returns the current time for a vehicle: the computer's time, or the last reported time if that is later, because
   * the computer may be slow or in another time zone than the servers. Doesn't register the caller for later reports.
   */
  getVehicleTime(vin?: string) {
    const { timeStamp, lastUpdDate } = this.byVin.get(vin ?? '') ?? {};
    const reported = [timeStamp, lastUpdDate].map(time => parseDateTime(time).getTime());
    const now = Date.now();
    // Ignore later times: they come from devices whose clock is wrong.
    return new Date(Math.max(now, ...reported.filter(time => time < now + twoDays)));
  }

  wsResponse(message: LiveMessage) {
    this.applyMessage(message);
  }

  /** Finds a vehicle by its plate number, which other lists may write as a number or with other spaces and hyphens. */
  findByPlate(plateNo: unknown) {
    const plate = String(plateNo ?? '');
    const name = normalizeName(plate);
    if (!name) return undefined;
    const vehicles = this.records();
    return vehicles.find(vehicle => vehicle.plateNo === plate) ?? vehicles.find(v => normalizeName(v.plateNo) === name);
  }

  /** Returns the VIN of a vehicle in another list. If the list has no VINs, finds the vehicle by its plate number. */
  findVin({ vin, plateNo }: { vin?: string; plateNo: string }) {
    return vin || this.findByPlate(plateNo)?.vin;
  }

  /** Applies a message about all vehicles or about one. Ignores vehicles that aren't in the fleet. */
  applyMessage({ liveDatas, statusCount }: LiveMessage) {
    if (!liveDatas) return;
    if (statusCount) this.replaceAll(liveDatas, statusCount);
    else {
      const [received] = Object.values(liveDatas);
      if (received) this.replaceOne(received);
    }
  }

  /** Shows a change that was made in the app immediately. The next message from the server overwrites it. */
  updateVehicle(vin: string, change: Partial<LiveRecord>) {
    this.changeRecord(vin, change);
    this.updateSignals();
  }

  /** Adds the address that was looked up for a record, unless the vehicle has moved away since. */
  setAddress(vehicle: LiveRecord, location: string) {
    const current = this.byVin.get(vehicle.vin);
    if (current && isSamePosition(current, vehicle)) this.changeRecord(vehicle.vin, { location });
  }

  clear() {
    this.byVin = new Map();
    this.latestCounts = { Total: 0 };
    this.loaded.set(false);
    this.lastMessageAt = this.lastMessageTimestamp = 0;
    this.updateSignals();
  }

  private recordMessageTime() {
    this.lastMessageAt = monotonicNow();
    this.lastMessageTimestamp = Date.now();
  }

  private replaceAll(liveDatas: Record<string, LiveRecord | null>, statusCount: StatusCount) {
    const addresses = this.session.getData('cacheAddress');
    const records = new Map<string, LiveRecord>();
    for (const [vin, received] of Object.entries(liveDatas)) {
      if (received) records.set(vin, normalizeRecord(received, addresses?.[vin] ?? this.findAddress(received, vin)));
    }
    this.byVin = records;
    this.recordMessageTime();
    this.latestCounts = countStatuses(Object.keys(statusCount), this.byVin.values());
    this.loaded.set(true);
    this.updateSignals();
  }

  private replaceOne(received: LiveRecord) {
    const before = this.byVin.get(received.vin);
    if (!before) return;
    this.recordMessageTime();
    this.replaceRecord(normalizeRecord(received, this.findAddress(received, received.vin)), before);
  }

  /** Returns the address in the message, if any, or the address that is already known if the vehicle hasn't moved. */
  private findAddress(received: LiveRecord, vin: string) {
    const before = this.byVin.get(vin);
    return received.location || (before?.location && isSamePosition(received, before) ? before.location : undefined);
  }

  private changeRecord(vin: string, change: Partial<LiveRecord>) {
    const before = this.byVin.get(vin);
    if (before) this.replaceRecord({ ...before, ...change }, before);
  }

  private replaceRecord(vehicle: LiveRecord, before: LiveRecord) {
    this.byVin.set(vehicle.vin, vehicle);
    if (vehicle.status !== before.status) {
      this.latestCounts = { ...this.latestCounts };
      if (before.status) this.latestCounts[before.status]--;
      if (vehicle.status) this.latestCounts[vehicle.status] = (this.latestCounts[vehicle.status] ?? 0) + 1;
    }
    this.updateTimer ??= setTimeout(() => this.updateSignals(), this.lastUpdateAt + updateInterval - performance.now());
  }

  private updateSignals() {
    clearTimeout(this.updateTimer);
    this.updateTimer = undefined;
    if (document.hidden) return;
    this.lastUpdateAt = performance.now();
    this.updated.set(this.lastMessageTimestamp);
    this.counts.set(this.latestCounts);
    this.version.update(n => n + 1);
  }
}

/** Whether two positions are within 100 metres. GPS positions vary a little even if the vehicle doesn't move. */
export const isSamePosition = (a: LiveRecord, b: LiveRecord) =>
  calculateRadius(a.latitude, a.longitude, b.latitude, b.longitude) <= 100;

/**
 * Normalizes a record from the server: converts the odometer from metres to kilometres and the position to numbers, and
 * replaces empty values by `undefined`. Changes the record in place, because copying ten thousand records would be
 * slow.
 */
export function normalizeRecord(received: LiveRecord, location = received.location) {
  const fields = received as unknown as Record<string, unknown>;
  for (const name in fields) if (!hasValue(fields[name])) fields[name] = undefined;
  for (const name of ['latitude', 'longitude'] as const) {
    if (received[name] !== undefined) received[name] = Number(received[name]);
  }
  received.odometer = parseInt(removeThousandsSeparators(String(received.odometer)), 10) / 1000;
  received.location = location;
  received.plateNo = String(received.plateNo ?? '');
  if (received.icon) received.icon = getVehicleKind(String(received.icon));
  return received;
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
  const names = [...serverStatuses, ...Object.keys(counts).sort()];
  return { ...Object.fromEntries(names.map(status => [status, counts[status] ?? 0])), Total: total };
}
