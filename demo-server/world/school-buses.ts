import type { Status } from '@app/services/live/live-record';
import type { TripKind } from '@app/skt/route/trip';
import { distance, streets, toPoint, type Crossing, type Point } from '../city/streets.ts';
import type { Driver } from '../city/traffic.ts';
import { metresPerSecond, findRoute, type Leg } from '../city/ways.ts';
import type { Vehicle, World } from '../world.ts';
import { formatDate } from '../dates.ts';
import type { School, SchoolTrip, SchoolStop } from './school.ts';

/** Somewhere on a bus's round. Stops that nobody has put on the map have no crossing. */
interface Call {
  trip: SchoolTrip;
  /** None at the school. */
  stop?: SchoolStop;
  /** By the timetable. */
  due: string;
  crossing?: Crossing;
}

/** Seconds at each stop. */
const halt = 20;

const nearest = new Map<string, Crossing>();

/** The street corner closest to a place. */
function cornerAt(latlng: string) {
  const [lat, lng] = latlng.split(',').map(Number);
  if (!latlng || Number.isNaN(lat + lng)) return undefined;
  const point = toPoint({ lat, lng });
  const corner = nearest.get(latlng) ?? nearestCrossing(point);
  nearest.set(latlng, corner);
  return corner;
}

export const nearestCrossing = (point: Point, corners = streets.crossings) =>
  corners.reduce((best, corner) => (distance(corner, point) < distance(best, point) ? corner : best));

export const schoolGate = nearestCrossing({ x: 600, y: 900 });

const secondsOf = (legs: Leg[]) => legs.reduce((sum, { road, from, to }) => sum + distance(from, to) / metresPerSecond(road), 0);
export const drivingSeconds = (from: Crossing, to: Crossing) => secondsOf(findRoute(from, to));
const metresBetween = (from: Crossing, to: Crossing) =>
  findRoute(from, to).reduce((sum, leg) => sum + distance(leg.from, leg.to), 0);

/** All of a bus's day: one trip after another, to the school and from there. */
function callsOf(school: School, vin: string): Call[] {
  const trips = school.trips.filterBy('vin', vin).sort((a, b) => a.tripStarttime.localeCompare(b.tripStarttime));
  return trips.flatMap(trip => {
    const stops = school
      .stopsOf(trip)
      .map(stop => ({ trip, stop, due: stop.arrivalTime, crossing: cornerAt(stop.latlng) }));
    return trip.trip === 'PickUp'
      ? [...stops, { trip, due: trip.tripEndtime, crossing: schoolGate }]
      : [{ trip, due: trip.tripStarttime, crossing: schoolGate }, ...stops];
  });
}

/** Drives from stop to stop, round after round at any hour, so that there is always something to see. */
export class SchoolBusDriver implements Driver {
  private readonly calls: () => Call[];
  /** The way to the next stop. Its last part stays until the bus leaves from there. */
  private legs: Leg[];
  private driven: number;
  private waited = 0;
  /** Where the bus is going, or stands. */
  private next: number;

  constructor(calls: () => Call[], { road, from, to }: Leg, next = 0) {
    this.calls = calls;
    const end = road.ends[road.ends[0] === from ? 1 : 0];
    const goal = calls()[next]?.crossing;
    this.legs = [{ road, from, to: end }, ...(goal ? findRoute(end, goal) : [])];
    this.driven = distance(from, to);
    this.next = next;
  }

  get point(): Point {
    const [{ from, to }] = this.legs;
    const share = this.driven / distance(from, to);
    return { x: from.x + (to.x - from.x) * share, y: from.y + (to.y - from.y) * share };
  }

  get currentLeg(): Leg {
    return { ...this.legs[0], to: this.point };
  }

  speed() {
    return Math.round(metresPerSecond(this.legs[0].road) * 3.6);
  }

  move(metres: number) {
    this.driven += metres;
    for (let length = this.length; this.driven >= length; length = this.length) {
      if (this.legs.length === 1) {
        this.driven = length;
        return;
      }
      this.driven -= length;
      this.legs.shift();
    }
  }

  status(seconds: number): Status {
    if (!this.isThere) return 'Running';
    this.waited += seconds;
    const calls = this.calls();
    const order = calls.map((_, i) => (this.next + 1 + i) % calls.length);
    const following = order.find(i => calls[i].crossing);
    if (following === undefined) return 'Stop';
    if (this.waited < halt) return 'Idle';
    const way = findRoute(this.legs[0].to as Crossing, calls[following].crossing!);
    this.next = following;
    this.waited = 0;
    if (!way.length) return 'Idle';
    this.legs = way;
    this.driven = 0;
    return 'Running';
  }

  /** What becomes of the bus's stops on this round: those before it are behind it. */
  describeProgress() {
    let seconds = this.isThere ? 0 : secondsOf([{ ...this.legs[0], from: this.point }, ...this.legs.slice(1)]);
    let last: Call | undefined;
    let metres = 0;
    return this.calls().map((call, i) => {
      const { crossing } = call;
      if (last?.trip !== call.trip) metres = 0;
      else if (crossing && last.crossing) metres += metresBetween(last.crossing, crossing);
      if (i > this.next && crossing && last?.crossing) seconds += halt + drivingSeconds(last.crossing, crossing);
      if (crossing || last?.trip !== call.trip) last = call;
      return {
        ...call,
        hasPassed: i < this.next,
        isHere: i === this.next && this.isThere,
        /** From the beginning of the trip. */
        metres: crossing && metres,
        seconds: i < this.next || !crossing ? undefined : seconds,
      };
    });
  }

  private get length() {
    return distance(this.legs[0].from, this.legs[0].to);
  }

  private get isThere() {
    return this.legs.length === 1 && this.driven === this.length;
  }
}

/** Lets a vehicle drive the school's trips from where it is, and from now on in the past too. */
export function driveSchoolTrips({ school }: World, vehicle: Vehicle, approach = vehicle.driver.currentLeg, next = 0) {
  const calls = () => callsOf(school, vehicle.record.vin);
  vehicle.driver = new SchoolBusDriver(calls, approach, next);
  vehicle.timetable = day => [
    { corner: schoolGate, due: '00:00' },
    ...(school.isSchoolDay(formatDate(new Date(day))) ? calls() : []).flatMap(({ crossing, due }) =>
      crossing ? { corner: crossing, due } : [],
    ),
    { corner: schoolGate, due: '' },
  ];
}

/** The buses of the school that no trip of a kind has yet. */
export const findFreeBuses = (world: World, kind: TripKind) =>
  world
    .fleet(world.school.companyId)
    .filter(({ record }) => !world.school.trips.filterBy('vin', record.vin).some(({ trip }) => trip === kind));
