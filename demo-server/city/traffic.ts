import type { LiveRecord, Status } from '@app/services/live/live-record';
import { formatDateTime } from '../dates.ts';
import { otherEnd, type Leg } from './find-route.ts';
import type { Random } from './random.ts';
import { distance, pointBetween, toPosition, usualSpeed, type Crossing, type Point, type Road } from './streets.ts';

/** km/h */
export const speedLimit = 80;

/** Moves a vehicle along the streets. */
export interface Driver {
  readonly point: Point;
  /** The part of the current road that has been driven so far. */
  readonly currentLeg: Leg;
  /** Returns a speed in km/h that suits the current road. */
  chooseSpeed(): number;
  move(metres: number): void;
  /**
   * Lets a driver with a schedule arrive, wait or leave, and returns the new status. Drivers without this method have no
   * schedule: they drive and stop at random.
   */
  updateStatus?(seconds: number): Status;
}

/** Drives without a destination. */
export class RandomDriver implements Driver {
  private readonly random: Random;
  private road: Road;
  private lastCrossing: Crossing;
  /** Since the last crossing. */
  private drivenMetres: number;

  constructor(random: Random, road: Road) {
    this.random = random;
    this.road = road;
    this.lastCrossing = random.pick(road.ends);
    this.drivenMetres = random.next() * this.roadLength;
  }

  get point(): Point {
    return pointBetween(this.lastCrossing, this.nextCrossing, this.drivenMetres / this.roadLength);
  }

  get currentLeg(): Leg {
    return { road: this.road, from: this.lastCrossing, to: this.point };
  }

  chooseSpeed() {
    return Math.round(usualSpeed[this.road.kind] * this.random.between(0.75, 1.2));
  }

  move(metres: number) {
    this.drivenMetres += metres;
    while (this.drivenMetres > this.roadLength) {
      this.drivenMetres -= this.roadLength;
      this.turn();
    }
  }

  private get roadLength() {
    return distance(...this.road.ends);
  }

  private get nextCrossing() {
    return otherEnd(this.road, this.lastCrossing);
  }

  /** Chooses the next road: mostly straight on, and back only from a dead end. */
  private turn() {
    const crossing = this.nextCrossing;
    const otherRoads = crossing.roads.filter(road => road !== this.road);
    const sameStreet = otherRoads.find(({ name }) => name === this.road.name);
    if (otherRoads.length)
      this.road = sameStreet && this.random.chance(0.75) ? sameStreet : this.random.pick(otherRoads);
    this.lastCrossing = crossing;
  }
}

export interface MovingVehicle {
  record: LiveRecord;
  driver: Driver;
  /** Seconds until a driving vehicle stops, or until a standing vehicle drives off. */
  secondsUntilChange: number;
  secondsSinceReport: number;
  /** When the vehicle got its present status. `updateDurations` finds it out if it is missing. */
  statusSince?: number;
  /** The road on which the vehicle was when the world was created. */
  initialLeg: Leg;
  /** The first report is from the creation of the world. Vehicles that have never reported have none. */
  readonly reports: Report[];
}

interface Report {
  time: number;
  status: Status;
  speed: number;
  /** Driven since the previous report. */
  metres: number;
  point: Point;
}

/** Whether a vehicle sends reports regularly. The others are switched off, being towed or out of reach. */
export const isReporting = ({ status }: LiveRecord) => ['Running', 'Overspeed', 'Idle', 'Stop'].includes(status);

/** Simulates what a vehicle has done since its last report, and adds the next report. */
export function simulateSinceLastReport(vehicle: MovingVehicle, random: Random) {
  const { record, driver, secondsSinceReport: seconds } = vehicle;
  vehicle.secondsSinceReport = 0;
  if (!isReporting(record)) return;

  const formerStatus = record.status;
  const scheduledStatus = driver.updateStatus?.(seconds);
  if (scheduledStatus) {
    Object.assign(record, { status: scheduledStatus, engineId: scheduledStatus === 'Stop' ? 'OFF' : 'ON' });
  } else {
    vehicle.secondsUntilChange -= seconds;
    if (vehicle.secondsUntilChange < 0) stopOrDriveOff(vehicle, random);
  }
  const isDriving = record.status === 'Running' || record.status === 'Overspeed';
  record.speed = isDriving ? driver.chooseSpeed() : 0;
  if (isDriving) record.status = record.speed > speedLimit ? 'Overspeed' : 'Running';

  const metres = (record.speed / 3.6) * seconds;
  driver.move(metres);
  record.distTrav = Math.round(metres) / 1000;
  record.odometer += Math.round(metres);
  record.finalOdometer = Math.round(record.odometer / 1000);
  Object.assign(record, buildPositionReport(driver));

  const { status, speed } = record;
  if (status !== formerStatus) vehicle.statusSince = Date.now();
  vehicle.reports.push({ time: Date.now(), status, speed, metres: Math.round(metres), point: driver.point });
}

/** Lets a standing vehicle drive off. A driving vehicle either parks, or waits a little with its engine on. */
function stopOrDriveOff(vehicle: MovingVehicle, random: Random) {
  const { record } = vehicle;
  const wasDriving = record.speed > 0;
  if (!wasDriving) {
    Object.assign(record, { status: 'Running', engineId: 'ON' });
    vehicle.secondsUntilChange = random.between(120, 900);
    return;
  }
  const isParking = random.chance(0.3);
  Object.assign(record, isParking ? { status: 'Stop', engineId: 'OFF' } : { status: 'Idle', engineId: 'ON' });
  vehicle.secondsUntilChange = random.between(20, isParking ? 900 : 90);
}

/** Returns the fields of the live record that contain the position and its time. */
export function buildPositionReport(driver: Driver, time = new Date()) {
  const { lat, lng } = toPosition(driver.point);
  const timeStamp = formatDateTime(time);
  return {
    latitude: Number(lat.toFixed(6)),
    longitude: Number(lng.toFixed(6)),
    timeStamp,
    lastUpdDate: timeStamp,
    locationTimeStamp: timeStamp,
  };
}
