import type { LiveRecord, Status } from '@app/services/live/live-record';
import { formatDateTime } from '../dates.ts';
import { otherEnd, type Leg } from './find-route.ts';
import type { Random } from './random.ts';
import { distance, pointBetween, toPosition, usualSpeed, type Crossing, type Point, type Road } from './streets.ts';

/** km/h */
export const speedLimit = 80;

/** Decides where a vehicle drives, and moves it along the streets. */
export interface Driver {
  readonly point: Point;
  /** The part of the current road that the vehicle has covered so far. */
  readonly currentLeg: Leg;
  /** Returns a plausible speed for the current road, in km/h. */
  chooseSpeed(): number;
  move(metres: number): void;
  /**
   * Decides whether a driver with a schedule keeps driving, waits or sets off, and returns the vehicle's new status.
   * `seconds` is the time since the last report. Drivers without this method have no schedule: they drive and stop at
   * random.
   */
  followSchedule?(seconds: number): Status;
}

/** Drives around at random, without a destination. */
export class RandomDriver implements Driver {
  private readonly random: Random;
  private road: Road;
  private lastCrossing: Crossing;
  private metresSinceCrossing: number;

  constructor(random: Random, road: Road) {
    this.random = random;
    this.road = road;
    this.lastCrossing = random.pick(road.ends);
    this.metresSinceCrossing = random.next() * this.roadLength;
  }

  get point(): Point {
    return pointBetween(this.lastCrossing, this.nextCrossing, this.metresSinceCrossing / this.roadLength);
  }

  get currentLeg(): Leg {
    return { road: this.road, from: this.lastCrossing, to: this.point };
  }

  chooseSpeed() {
    return Math.round(usualSpeed[this.road.kind] * this.random.between(0.75, 1.2));
  }

  move(metres: number) {
    this.metresSinceCrossing += metres;
    while (this.metresSinceCrossing > this.roadLength) {
      this.metresSinceCrossing -= this.roadLength;
      this.passCrossing();
    }
  }

  private get roadLength() {
    return distance(...this.road.ends);
  }

  private get nextCrossing() {
    return otherEnd(this.road, this.lastCrossing);
  }

  /** Picks the next road at a crossing. Usually goes straight on, and only turns back at a dead end. */
  private passCrossing() {
    const crossing = this.nextCrossing;
    const otherRoads = crossing.roads.filter(road => road !== this.road);
    const roadAhead = otherRoads.find(({ name }) => name === this.road.name);
    const isDeadEnd = !otherRoads.length;
    if (!isDeadEnd) {
      const goesStraightOn = roadAhead && this.random.chance(0.75);
      this.road = goesStraightOn ? roadAhead : this.random.pick(otherRoads);
    }
    this.lastCrossing = crossing;
  }
}

export interface MovingVehicle {
  record: LiveRecord;
  driver: Driver;
  /** Seconds until the vehicle stops, or sets off again if it's stationary. Ignored if the driver has a schedule. */
  secondsUntilChange: number;
  secondsSinceReport: number;
  /** When the vehicle's current status began. May be missing until `updateDurations` first needs it. */
  statusSince?: number;
  /** The stretch of road that leads to the vehicle's initial position. */
  initialLeg: Leg;
  /**
   * Oldest first, or empty if the vehicle has never reported. Any history before the first report is simulated, see
   * `world/driving.ts`.
   */
  readonly reports: Report[];
}

interface Report {
  time: number;
  status: Status;
  speed: number;
  /** Distance covered since the previous report. */
  metres: number;
  point: Point;
}

/** Whether a vehicle sends regular reports. This depends on its status: towed vehicles don't, for example. */
export const isReporting = ({ status }: LiveRecord) => ['Running', 'Overspeed', 'Idle', 'Stop'].includes(status);

/** Simulates what a vehicle has done since its last report, and adds the next report. */
export function simulateNextReport(vehicle: MovingVehicle, random: Random) {
  const { record, driver, secondsSinceReport: seconds } = vehicle;
  vehicle.secondsSinceReport = 0;
  if (!isReporting(record)) return;

  const previousStatus = record.status;
  updateStatusAndSpeed(vehicle, seconds, random);

  const metres = (record.speed / 3.6) * seconds;
  driver.move(metres);
  record.distTrav = Math.round(metres) / 1000;
  record.odometer += Math.round(metres);
  record.finalOdometer = Math.round(record.odometer / 1000);
  Object.assign(record, buildPositionFields(driver));

  const { status, speed } = record;
  if (status !== previousStatus) vehicle.statusSince = Date.now();
  vehicle.reports.push({ time: Date.now(), status, speed, metres: Math.round(metres), point: driver.point });
}

function updateStatusAndSpeed(vehicle: MovingVehicle, seconds: number, random: Random) {
  const { record, driver } = vehicle;
  const scheduledStatus = driver.followSchedule?.(seconds);
  if (scheduledStatus) {
    Object.assign(record, { status: scheduledStatus, engineId: scheduledStatus === 'Stop' ? 'OFF' : 'ON' });
  } else {
    vehicle.secondsUntilChange -= seconds;
    if (vehicle.secondsUntilChange < 0) stopOrDriveOff(vehicle, random);
  }
  const isDriving = record.status === 'Running' || record.status === 'Overspeed';
  record.speed = isDriving ? driver.chooseSpeed() : 0;
  if (isDriving) record.status = record.speed > speedLimit ? 'Overspeed' : 'Running';
}

/** Makes a stationary vehicle set off, or a moving one stop. To stop, it either parks or idles for a moment. */
function stopOrDriveOff(vehicle: MovingVehicle, random: Random) {
  const { record } = vehicle;
  const wasDriving = record.speed > 0;
  if (!wasDriving) {
    Object.assign(record, { status: 'Running', engineId: 'ON' });
    vehicle.secondsUntilChange = random.between(120, 900);
  } else if (random.chance(0.3)) {
    Object.assign(record, { status: 'Stop', engineId: 'OFF' });
    vehicle.secondsUntilChange = random.between(20, 900);
  } else {
    Object.assign(record, { status: 'Idle', engineId: 'ON' });
    vehicle.secondsUntilChange = random.between(20, 90);
  }
}

/** Builds the live record's fields for the vehicle's position and its timestamps. */
export function buildPositionFields(driver: Driver, time = new Date()) {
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
