import { computed, inject, Injectable, signal } from '@angular/core';
import { LiveMessage, LiveRecord, StatusCount } from './live-record';
import { parseDateTime } from '../dates';
import { hasValue } from '../missing-values';
import { calculateRadius } from '../maps/geometry';
import { removeThousandsSeparators } from '../numbers';
import { normalizeName } from '../normalize-name';
import { Session } from '../session/session';
import { monotonicNow } from '../monotonic-clock';
import { kindOf } from './vehicle-outlines';
import { LiveConsumer } from './websocket.service';

/** Milliseconds between two drawings of the screens, however many vehicles report meanwhile. */
const pace = 250;

/** Time zones lie a day apart at most, and some computers are as slow, in milliseconds. */
const twoDays = 172_800_000;

/**
 * All vehicles of the company as they are now. A record is converted once, when it arrives, and never changed
 * afterwards: a newer state is a new record. So a screen may keep a record and compare it by identity. The signals tell
 * of reports a few times a second, and not at all in the background; whoever asks always gets the newest state.
 */
@Injectable({ providedIn: 'root' })
export class LiveFleet implements LiveConsumer {
  private readonly session = inject(Session);

  private byVin = new Map<string, LiveRecord>();
  private readonly version = signal(0);
  private drawn = -Infinity;
  private drawing?: ReturnType<typeof setTimeout>;

  private counted: StatusCount = { Total: 0 };
  readonly counts = signal(this.counted);
  /** Whether a full message has arrived since the session began. */
  readonly loaded = signal(false);
  /** When the server last told anything of this fleet: by the stopwatch, and for the screens by the clock. */
  lastMessageAt = 0;
  private heardAt = 0;
  readonly updated = signal(0);
  readonly records = computed(() => (this.version(), [...this.byVin.values()]));

  constructor() {
    document.addEventListener('visibilitychange', () => this.draw());
  }

  record(vin: string): LiveRecord | undefined {
    this.version();
    return this.byVin.get(vin);
  }

  /**
   * The present time for a vehicle: the computer's, unless the vehicle has already reported a later one. The computer may
   * be slow, or in another time zone than the servers. Nobody who reads it follows the reports.
   */
  now(vin?: string) {
    const { timeStamp, lastUpdDate } = this.byVin.get(vin ?? '') ?? {};
    const reported = [timeStamp, lastUpdDate].map(time => parseDateTime(time).getTime());
    const now = Date.now();
    // Some devices have lost their clocks, and report another year.
    return new Date(Math.max(now, ...reported.filter(time => time < now + twoDays)));
  }

  wsResponse(message: LiveMessage) {
    this.applyMessage(message);
  }

  /** Other lists name a vehicle by its plate alone, and some write that as a number, or with other blanks and hyphens. */
  findByPlate(plateNo: unknown) {
    const plate = String(plateNo ?? '');
    const name = normalizeName(plate);
    if (!name) return undefined;
    const vehicles = this.records();
    return vehicles.find(vehicle => vehicle.plateNo === plate) ?? vehicles.find(v => normalizeName(v.plateNo) === name);
  }

  /** Whose VIN a list leaves out is found by its plate. */
  vinOf({ vin, plateNo }: { vin?: string; plateNo: string }) {
    return vin || this.findByPlate(plateNo)?.vin;
  }

  /** Takes a full or a one-vehicle message. One for a vehicle that is not in the fleet changes nothing. */
  applyMessage({ liveDatas, statusCount }: LiveMessage) {
    if (!liveDatas) return;
    if (statusCount) this.replaceAll(liveDatas, statusCount);
    else {
      const [received] = Object.values(liveDatas);
      if (received) this.replaceOne(received);
    }
  }

  /** For what the app itself has changed, which shows at once. The next message from the server wins. */
  updateVehicle(vin: string, change: Partial<LiveRecord>) {
    this.amend(vin, change);
    this.draw();
  }

  /** Names the place where a vehicle was seen, unless it has gone on since. */
  setAddress(seen: LiveRecord, location: string) {
    const now = this.byVin.get(seen.vin);
    if (now && isSamePosition(now, seen)) this.amend(seen.vin, { location });
  }

  clear() {
    this.byVin = new Map();
    this.counted = { Total: 0 };
    this.loaded.set(false);
    this.lastMessageAt = this.heardAt = 0;
    this.draw();
  }

  private hear() {
    this.lastMessageAt = monotonicNow();
    this.heardAt = Date.now();
  }

  private replaceAll(liveDatas: Record<string, LiveRecord | null>, statusCount: StatusCount) {
    const addresses = this.session.data('cacheAddress');
    const records = new Map<string, LiveRecord>();
    for (const [vin, received] of Object.entries(liveDatas)) {
      if (received) records.set(vin, normalizeRecord(received, addresses?.[vin] ?? this.addressOf(received, vin)));
    }
    this.byVin = records;
    this.hear();
    this.counted = countStatuses(Object.keys(statusCount), this.byVin.values());
    this.loaded.set(true);
    this.draw();
  }

  private replaceOne(received: LiveRecord) {
    const before = this.byVin.get(received.vin);
    if (!before) return;
    this.hear();
    this.put(normalizeRecord(received, this.addressOf(received, received.vin)), before);
  }

  /** Servers seldom send one; what was looked up holds until the vehicle leaves the place. */
  private addressOf(received: LiveRecord, vin: string) {
    const before = this.byVin.get(vin);
    return received.location || (before?.location && isSamePosition(received, before) ? before.location : undefined);
  }

  private amend(vin: string, change: Partial<LiveRecord>) {
    const before = this.byVin.get(vin);
    if (before) this.put({ ...before, ...change }, before);
  }

  private put(vehicle: LiveRecord, before: LiveRecord) {
    this.byVin.set(vehicle.vin, vehicle);
    if (vehicle.status !== before.status) {
      this.counted = { ...this.counted };
      if (before.status) this.counted[before.status]--;
      if (vehicle.status) this.counted[vehicle.status] = (this.counted[vehicle.status] ?? 0) + 1;
    }
    this.drawing ??= setTimeout(() => this.draw(), this.drawn + pace - performance.now());
  }

  private draw() {
    clearTimeout(this.drawing);
    this.drawing = undefined;
    if (document.hidden) return;
    this.drawn = performance.now();
    this.updated.set(this.heardAt);
    this.counts.set(this.counted);
    this.version.update(n => n + 1);
  }
}

/** A standing vehicle seems to wander a little. */
export const isSamePosition = (a: LiveRecord, b: LiveRecord) =>
  calculateRadius(a.latitude, a.longitude, b.latitude, b.longitude) <= 100;

/**
 * The odometer arrives in metres and is kept in kilometres; a place may arrive as texts; what the server leaves empty is
 * absent. Nobody else has the record yet, and copies of ten thousand would be felt.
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
  if (received.icon) received.icon = kindOf(String(received.icon));
  return received;
}

/** Statuses that no vehicle has stay at 0. A vehicle without a status counts for the total only. */
function countStatuses(known: string[], records: Iterable<LiveRecord>): StatusCount {
  const found: StatusCount = {};
  let total = 0;
  for (const { status } of records) {
    if (status) found[status] = (found[status] ?? 0) + 1;
    total++;
  }
  const names = [...known, ...Object.keys(found).sort()];
  return { ...Object.fromEntries(names.map(status => [status, found[status] ?? 0])), Total: total };
}
