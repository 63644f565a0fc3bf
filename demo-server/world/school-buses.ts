import type { Status } from '@app/services/live/live-record';
import type { TripKind } from '@app/skt/route/trip';
import { findRoute, metresPerSecond, otherEnd, type Leg } from '../city/find-route.ts';
import { distance, findNearest, pointBetween, streets, toPoint, type Crossing, type Point } from '../city/streets.ts';
import type { Driver } from '../city/traffic.ts';
import { formatDate } from '../dates.ts';
import type { Vehicle, World } from '../world.ts';
import type { School, SchoolStop, SchoolTrip } from './school.ts';

/** A stop of a bus on one of its trips. The school is a stop, too. */
interface BusStop {
  trip: SchoolTrip;
  /** Missing for the school. */
  stop?: SchoolStop;
  dueTime: string;
  /** Missing if the stop has no position yet. The bus leaves it out. */
  crossing?: Crossing;
}

const secondsAtStop = 20;

export const schoolGate = findNearest({ x: 600, y: 900 }, streets.crossings);

const knownCrossings = new Map<string, Crossing>();

/** Returns the crossing nearest to a position like "17.79,78.09", or `undefined` if it is not a position. */
function crossingAt(latlng: string) {
  const [lat, lng] = latlng.split(',').map(Number);
  if (!latlng || Number.isNaN(lat + lng)) return undefined;
  const crossing = knownCrossings.get(latlng) ?? findNearest(toPoint({ lat, lng }), streets.crossings);
  knownCrossings.set(latlng, crossing);
  return crossing;
}

const sumSeconds = (legs: Leg[]) =>
  legs.reduce((sum, { road, from, to }) => sum + distance(from, to) / metresPerSecond(road), 0);
export const calculateDrivingSeconds = (from: Crossing, to: Crossing) => sumSeconds(findRoute(from, to));
const calculateDrivingMetres = (from: Crossing, to: Crossing) =>
  findRoute(from, to).reduce((sum, leg) => sum + distance(leg.from, leg.to), 0);

/** Returns the stops of a bus for a whole day: one trip after another, to the school and from there. */
function listBusStops(school: School, vin: string): BusStop[] {
  const trips = school.trips.filterBy('vin', vin).sort((a, b) => a.tripStarttime.localeCompare(b.tripStarttime));
  return trips.flatMap(trip => {
    const stops = school
      .listStops(trip)
      .map(stop => ({ trip, stop, dueTime: stop.arrivalTime, crossing: crossingAt(stop.latlng) }));
    return trip.trip === 'PickUp'
      ? [...stops, { trip, dueTime: trip.tripEndtime, crossing: schoolGate }]
      : [{ trip, dueTime: trip.tripStarttime, crossing: schoolGate }, ...stops];
  });
}

/** Drives all trips of a bus again and again, at any time of the day, so that there is always something to see. */
export class SchoolBusDriver implements Driver {
  /** Returns the present stops, because the school may change them at any time. */
  private readonly listStops: () => BusStop[];
  /** The index of the stop to which the bus is driving, or at which it is waiting. */
  private currentStop: number;
  /** The rest of the route to the current stop. The last leg remains while the bus is waiting. */
  private legs: Leg[];
  /** On the first leg. */
  private drivenMetres: number;
  private waitedSeconds = 0;

  constructor(listStops: () => BusStop[], { road, from, to }: Leg, firstStop = 0) {
    this.listStops = listStops;
    this.currentStop = firstStop;
    const nextCrossing = otherEnd(road, from);
    const destination = listStops()[firstStop]?.crossing;
    this.legs = [{ road, from, to: nextCrossing }, ...(destination ? findRoute(nextCrossing, destination) : [])];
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
    return Math.round(metresPerSecond(this.legs[0].road) * 3.6);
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

  updateStatus(seconds: number): Status {
    if (!this.hasArrived) return 'Running';
    this.waitedSeconds += seconds;
    const stops = this.listStops();
    const followingStops = stops.map((_, i) => (this.currentStop + 1 + i) % stops.length);
    const nextStop = followingStops.find(i => stops[i].crossing);
    if (nextStop === undefined) return 'Stop';
    if (this.waitedSeconds < secondsAtStop) return 'Idle';

    this.currentStop = nextStop;
    this.waitedSeconds = 0;
    const route = findRoute(this.legs[0].to as Crossing, stops[nextStop].crossing!);
    const isAlreadyThere = !route.length;
    if (isAlreadyThere) return 'Idle';
    this.legs = route;
    this.drivenMetres = 0;
    return 'Running';
  }

  /** Returns all stops with the progress of the bus. It starts with the first stop again after the last one. */
  describeProgress() {
    const remainingLegs = [{ ...this.legs[0], from: this.point }, ...this.legs.slice(1)];
    let seconds = this.hasArrived ? 0 : sumSeconds(remainingLegs);
    let metres = 0;
    let previous: BusStop | undefined;
    return this.listStops().map((busStop, i) => {
      const { trip, crossing } = busStop;
      const isFirstOfTrip = previous?.trip !== trip;
      if (isFirstOfTrip) metres = 0;
      else if (crossing && previous?.crossing) metres += calculateDrivingMetres(previous.crossing, crossing);
      if (i > this.currentStop && crossing && previous?.crossing)
        seconds += secondsAtStop + calculateDrivingSeconds(previous.crossing, crossing);
      // Distances to the next stop are measured from here, unless the bus leaves this stop out.
      if (crossing || isFirstOfTrip) previous = busStop;
      return {
        ...busStop,
        hasPassed: i < this.currentStop,
        isHere: i === this.currentStop && this.hasArrived,
        /** Since the first stop of the trip. */
        metres: crossing && metres,
        /** Until the bus arrives. */
        seconds: i < this.currentStop || !crossing ? undefined : seconds,
      };
    });
  }

  private get legLength() {
    return distance(this.legs[0].from, this.legs[0].to);
  }

  private get hasArrived() {
    return this.legs.length === 1 && this.drivenMetres === this.legLength;
  }
}

/** Makes a vehicle a school bus, which drives the school's trips from now on and has driven them in the past. */
export function turnIntoSchoolBus(
  { school }: World,
  vehicle: Vehicle,
  start = vehicle.driver.currentLeg,
  firstStop = 0,
) {
  const listStops = () => listBusStops(school, vehicle.record.vin);
  vehicle.driver = new SchoolBusDriver(listStops, start, firstStop);
  vehicle.timetable = midnight => {
    const stops = school.isSchoolDay(formatDate(new Date(midnight))) ? listStops() : [];
    return [
      { crossing: schoolGate, dueTime: '00:00' },
      ...stops.flatMap(({ crossing, dueTime }) => (crossing ? { crossing, dueTime } : [])),
      { crossing: schoolGate, dueTime: '' },
    ];
  };
}

/** Returns the school's buses that have no trip of this kind yet. */
export function findFreeBuses(world: World, kind: TripKind) {
  const { companyId, trips } = world.school;
  const hasTrip = ({ record }: Vehicle) => trips.filterBy('vin', record.vin).some(({ trip }) => trip === kind);
  return world.fleet(companyId).filter(vehicle => !hasTrip(vehicle));
}
