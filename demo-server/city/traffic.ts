import type { LiveRecord, Status } from '@app/services/live/live-record';
import type { Random } from './random.ts';
import { formatDateTime } from '../dates.ts';
import { distance, toPosition, type Crossing, type Point, usualSpeed, type Road } from './streets.ts';
import type { Leg } from './ways.ts';

/** km/h */
export const speedLimit = 80;

/** Whoever is at the wheel. */
export interface Driver {
  readonly point: Point;
  /** How it comes to where it is. */
  readonly currentLeg: Leg;
  /** km/h, as the street allows it. */
  speed(): number;
  move(metres: number): void;
  /** What it does after so many seconds more, where that is no matter of chance. */
  status?(seconds: number): Status;
}

/** Somebody driving along the streets without a destination, as track records and live reports need it. */
export class RandomDriver implements Driver {
  private readonly random: Random;
  private road: Road;
  private from: Crossing;
  private driven: number;

  constructor(random: Random, road: Road) {
    this.random = random;
    this.road = road;
    this.from = random.pick(road.ends);
    this.driven = random.next() * distance(...road.ends);
  }

  get street() {
    return this.road;
  }

  get point(): Point {
    const share = this.driven / distance(...this.road.ends);
    const to = this.next;
    return { x: this.from.x + (to.x - this.from.x) * share, y: this.from.y + (to.y - this.from.y) * share };
  }

  get currentLeg(): Leg {
    return { road: this.road, from: this.from, to: this.point };
  }

  speed() {
    return Math.round(usualSpeed[this.road.kind] * this.random.between(0.75, 1.2));
  }

  move(metres: number) {
    this.driven += metres;
    for (let length = distance(...this.road.ends); this.driven > length; length = distance(...this.road.ends)) {
      this.driven -= length;
      this.turn();
    }
  }

  private get next() {
    return this.road.ends[this.road.ends[0] === this.from ? 1 : 0];
  }

  /** Mostly straight on, and back only from a dead end. */
  private turn() {
    const crossing = this.next;
    const onwards = crossing.roads.filter(road => road !== this.road);
    const straight = onwards.find(({ name }) => name === this.road.name);
    if (onwards.length) this.road = straight && this.random.chance(0.75) ? straight : this.random.pick(onwards);
    this.from = crossing;
  }
}

export interface MovingVehicle {
  record: LiveRecord;
  driver: Driver;
  /** Seconds until a driving vehicle stops, or a standing one leaves. */
  secondsUntilChange: number;
  /** Seconds since its last report. */
  secondsSinceReport: number;
  /** When its status last changed, as `Date` counts, once somebody has asked. */
  statusSince?: number;
  /** Where it was driving when the world began, and all that it has reported since. */
  readonly initialLeg: Leg;
  readonly reports: Report[];
}

interface Report {
  /** As `Date` counts. */
  time: number;
  status: Status;
  speed: number;
  /** Since the report before. */
  metres: number;
  point: Point;
}

/** Whether the vehicle drives and reports; the others are switched off, towed or lost. */
export const isReporting = ({ status }: LiveRecord) => ['Running', 'Overspeed', 'Idle', 'Stop'].includes(status);

/** Lets a vehicle catch up with the time since its last report: it drives, waits, parks and leaves again. */
export function simulateSinceLastReport(vehicle: MovingVehicle, random: Random) {
  const { record, driver, secondsSinceReport: seconds } = vehicle;
  vehicle.secondsSinceReport = 0;
  if (!isReporting(record)) return;

  const { status: former } = record;
  const planned = driver.status?.(seconds);
  if (planned) Object.assign(record, { status: planned, engineId: planned === 'Stop' ? 'OFF' : 'ON' });
  else if ((vehicle.secondsUntilChange -= seconds) < 0) {
    const isDriving = record.speed > 0;
    const parks = isDriving && random.chance(0.3);
    record.status = !isDriving ? 'Running' : parks ? 'Stop' : 'Idle';
    record.engineId = parks ? 'OFF' : 'ON';
    vehicle.secondsUntilChange = isDriving ? random.between(20, parks ? 900 : 90) : random.between(120, 900);
  }
  const isDriving = record.status === 'Running' || record.status === 'Overspeed';
  record.speed = isDriving ? driver.speed() : 0;
  if (isDriving) record.status = record.speed > speedLimit ? 'Overspeed' : 'Running';

  const metres = (record.speed / 3.6) * seconds;
  driver.move(metres);
  record.distTrav = Math.round(metres) / 1000;
  record.odometer += Math.round(metres);
  record.finalOdometer = Math.round(record.odometer / 1000);
  Object.assign(record, buildPositionReport(driver));
  const { status, speed } = record;
  if (status !== former) vehicle.statusSince = Date.now();
  vehicle.reports.push({ time: Date.now(), status, speed, metres: Math.round(metres), point: driver.point });
}

/** What a device tells of its place, at any time. */
export function buildPositionReport(drive: Driver, time = new Date()) {
  const { lat, lng } = toPosition(drive.point);
  const sent = formatDateTime(time);
  return {
    latitude: Number(lat.toFixed(6)),
    longitude: Number(lng.toFixed(6)),
    timeStamp: sent,
    lastUpdDate: sent,
    locationTimeStamp: sent,
  };
}
