import type { Status } from '@app/services/live/live-record';
import type { TripKind } from '@app/skt/route/trip';
import { findRoute, getMetresPerSecond, otherEnd, type Leg } from '../city/find-route.ts';
import { distance, findNearest, pointBetween, streets, toPoint, type Crossing, type Point } from '../city/streets.ts';
import type { Driver } from '../city/traffic.ts';
import { formatDate } from '../dates.ts';
import type { Vehicle, World } from '../world.ts';
import type { School, SchoolStop, SchoolTrip } from './school.ts';

/** A stop on one of the bus's trips. The school counts as a stop, too. */
interface BusStop {
  trip: SchoolTrip;
  /** Missing for the school. */
  stop?: SchoolStop;
  dueTime: string;
  /** Missing if the stop has no valid position. The bus skips these stops. */
  crossing?: Crossing;
}

type LocatedStop = BusStop & { crossing: Crossing };
const hasCrossing = (stop: BusStop): stop is LocatedStop => !!stop.crossing;

const secondsAtStop = 20;

export const schoolGate = findNearest({ x: 600, y: 900 }, streets.crossings);

const crossingCache = new Map<string, Crossing>();

/**
 * Returns the crossing nearest to a position such as "17.79,78.09", or `undefined` if the text isn't a valid position.
 */
function findCrossing(latlng: string) {
  const [lat, lng] = latlng.split(',').map(Number);
  if (!latlng || Number.isNaN(lat + lng)) return undefined;
  const crossing = crossingCache.get(latlng) ?? findNearest(toPoint({ lat, lng }), streets.crossings);
  crossingCache.set(latlng, crossing);
  return crossing;
}

const sumSeconds = (legs: Leg[]) =>
  legs.reduce((sum, { road, from, to }) => sum + distance(from, to) / getMetresPerSecond(road), 0);
export const calculateDrivingSeconds = (from: Crossing, to: Crossing) => sumSeconds(findRoute(from, to));
const calculateDrivingMetres = (from: Crossing, to: Crossing) =>
  findRoute(from, to).reduce((sum, leg) => sum + distance(leg.from, leg.to), 0);

/** Returns a bus's stops for the whole day, trip by trip. Each trip starts or ends at the school. */
function listBusStops(school: School, vin: string): BusStop[] {
  const trips = school.trips.filterBy('vin', vin).sort((a, b) => a.tripStarttime.localeCompare(b.tripStarttime));
  return trips.flatMap(trip => {
    const stops = school
      .listStops(trip)
      .map(stop => ({ trip, stop, dueTime: stop.arrivalTime, crossing: findCrossing(stop.latlng) }));
    return trip.trip === 'PickUp'
      ? [...stops, { trip, dueTime: trip.tripEndtime, crossing: schoolGate }]
      : [{ trip, dueTime: trip.tripStarttime, crossing: schoolGate }, ...stops];
  });
}

/**
 * Returns each stop's driving distance from the first stop of its trip, in metres. Stops without a position are skipped
 * and get `undefined`.
 */
function calculateMetresSinceFirstStop(stops: BusStop[]) {
  let metres = 0;
  let previousStop: LocatedStop | undefined;
  return stops.map(stop => {
    if (!hasCrossing(stop)) return undefined;
    const isOnSameTrip = previousStop?.trip === stop.trip;
    metres = isOnSameTrip ? metres + calculateDrivingMetres(previousStop!.crossing, stop.crossing) : 0;
    previousStop = stop;
    return metres;
  });
}

/** Drives a bus's trips in an endless loop, whatever the time of day, so that there's always something to see. */
export class SchoolBusDriver implements Driver {
  /** A function rather than a list, because the school can change the stops at any time. */
  private readonly listStops: () => BusStop[];
  /** Index of the stop that the bus is heading for or waiting at. */
  private currentStopIndex: number;
  /** What's left of the route to the current stop. The last leg stays here while the bus is waiting. */
  private legs: Leg[];
  /** How far the bus has got on the first leg. */
  private drivenMetres: number;
  private waitedSeconds = 0;

  constructor(listStops: () => BusStop[], { road, from, to }: Leg, firstStopIndex = 0) {
    this.listStops = listStops;
    this.currentStopIndex = firstStopIndex;
    const nextCrossing = otherEnd(road, from);
    const destination = listStops()[firstStopIndex]?.crossing;
    const furtherLegs = destination ? findRoute(nextCrossing, destination) : [];
    this.legs = [{ road, from, to: nextCrossing }, ...furtherLegs];
    this.drivenMetres = distance(from, to);
  }

  get point(): Point {
    const [{ from, to }] = this.legs;
    return pointBetween(from, to, this.drivenMetres / this.legLength);
  }

  get currentLeg(): Leg {
    return { ...this.legs[0], to: this.point };
  }

  chooseSpeed() {
    return Math.round(getMetresPerSecond(this.legs[0].road) * 3.6);
  }

  move(metres: number) {
    this.drivenMetres += metres;
    while (this.drivenMetres >= this.legLength) {
      if (this.legs.length === 1) {
        this.drivenMetres = this.legLength;
        return;
      }
      this.drivenMetres -= this.legLength;
      this.legs.shift();
    }
  }

  followSchedule(seconds: number): Status {
    if (!this.hasArrived) return 'Running';
    this.waitedSeconds += seconds;
    const stops = this.listStops();
    const nextStopIndex = this.findNextStopIndex(stops);
    if (nextStopIndex === undefined) return 'Stop';
    if (this.waitedSeconds < secondsAtStop) return 'Idle';

    this.currentStopIndex = nextStopIndex;
    this.waitedSeconds = 0;
    const route = findRoute(this.legs[0].to as Crossing, stops[nextStopIndex].crossing!);
    const isAlreadyThere = !route.length;
    if (isAlreadyThere) return 'Idle';
    this.legs = route;
    this.drivenMetres = 0;
    return 'Running';
  }

  /** Skips stops without a position, and starts over after the last stop. */
  private findNextStopIndex(stops: BusStop[]) {
    const followingStopIndexes = stops.map((_, i) => (this.currentStopIndex + 1 + i) % stops.length);
    return followingStopIndexes.find(i => stops[i].crossing);
  }

  /** Returns all stops of the day, including whether the bus has passed them and when it will arrive. */
  describeProgress() {
    const stops = this.listStops();
    const distances = calculateMetresSinceFirstStop(stops);
    const arrivals = this.calculateSecondsUntilArrival(stops);
    return stops.map((busStop, i) => ({
      ...busStop,
      hasPassed: i < this.currentStopIndex,
      isHere: i === this.currentStopIndex && this.hasArrived,
      metresSinceFirstStop: distances[i],
      secondsUntilArrival: arrivals[i],
    }));
  }

  /** Returns `undefined` for stops that the bus has passed, and for stops without a position. */
  private calculateSecondsUntilArrival(stops: BusStop[]) {
    const remainingLegs = [{ ...this.legs[0], from: this.point }, ...this.legs.slice(1)];
    let seconds = this.hasArrived ? 0 : sumSeconds(remainingLegs);
    let previousCrossing: Crossing | undefined;
    return stops.map(({ trip, crossing }, i) => {
      const isAfterCurrentStop = i > this.currentStopIndex;
      if (isAfterCurrentStop && crossing && previousCrossing)
        seconds += secondsAtStop + calculateDrivingSeconds(previousCrossing, crossing);
      // Stops without a position are skipped, so measure from the last stop that has one. If the first stop of a trip
      // has no position, the drive to the next stop isn't counted.
      const isFirstOfTrip = stops[i - 1]?.trip !== trip;
      if (crossing || isFirstOfTrip) previousCrossing = crossing;
      const hasPassed = i < this.currentStopIndex;
      return hasPassed || !crossing ? undefined : seconds;
    });
  }

  private get legLength() {
    return distance(this.legs[0].from, this.legs[0].to);
  }

  private get hasArrived() {
    return this.legs.length === 1 && this.drivenMetres === this.legLength;
  }
}

/**
 * Makes a vehicle drive the school trips assigned to it. Its simulated history changes as well, as if it had always
 * done so.
 */
export function turnIntoSchoolBus(
  { school }: World,
  vehicle: Vehicle,
  firstLeg = vehicle.driver.currentLeg,
  firstStopIndex = 0,
) {
  const listStops = () => listBusStops(school, vehicle.record.vin);
  vehicle.driver = new SchoolBusDriver(listStops, firstLeg, firstStopIndex);
  vehicle.timetable = midnight => {
    const isSchoolDay = school.isSchoolDay(formatDate(new Date(midnight)));
    const stopsOnMap = isSchoolDay ? listStops().filter(hasCrossing) : [];
    // The bus spends the night at the school.
    const startAtSchool = { crossing: schoolGate, dueTime: '00:00' };
    const returnAsEarlyAsPossible = { crossing: schoolGate, dueTime: '' };
    return [startAtSchool, ...stopsOnMap, returnAsEarlyAsPossible];
  };
}

/** Returns the school's buses that don't have a trip in this direction yet. */
export function findFreeBuses(world: World, kind: TripKind) {
  const { companyId, trips } = world.school;
  const hasTrip = ({ record }: Vehicle) => trips.filterBy('vin', record.vin).some(({ trip }) => trip === kind);
  return world.fleet(companyId).filter(vehicle => !hasTrip(vehicle));
}
