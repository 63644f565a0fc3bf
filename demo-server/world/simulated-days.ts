/**
 * Simulates what vehicles did before the demo data was created. Most vehicles have a home and a few regular
 * destinations, and drive between them all day. Each day is derived from the vehicle and the date, so it always comes
 * out the same, unless the vehicle's timetable has changed.
 */
import type { Status } from '@app/services/live/live-record';
import { findRoute, getMetresPerSecond, type Leg } from '../city/find-route.ts';
import { Random } from '../city/random.ts';
import { distance, streets, type Crossing, type Point } from '../city/streets.ts';
import { speedLimit } from '../city/traffic.ts';
import { startOfDay, startOfNextDay } from '../dates.ts';
import type { ScheduledStop, Vehicle } from '../world.ts';

/**
 * A period during which a vehicle kept the same status. Times are in milliseconds since the epoch, except in a
 * `Journey`, where they're relative to the departure.
 */
export interface Activity {
  status: Status;
  begin: number;
  end: number;
  metres: number;
  /** Top speed in km/h. */
  speed: number;
  from: Point;
  to: Point;
}

/**
 * A drive from one place to another. Its times are relative to the departure, so that many vehicles can share the same
 * journey.
 */
interface Journey {
  duration: number;
  /** Merged, so a new activity only starts when the status changes. */
  activities: Activity[];
  /** Returns a separate activity for each road and each red light. */
  listDetailedActivities: () => Activity[];
}

/** A journey on a specific day. `begin` is the departure time. */
export interface PlannedJourney {
  begin: number;
  journey: Journey;
}

export type DayPart = Activity | PlannedJourney;

const minute = 60_000;
const hour = 60 * minute;

/** Derives a number from the vehicle's VIN. Used as a seed, it gives the vehicle the same random numbers every time. */
export const createSeed = ({ record }: Vehicle) =>
  [...record.vin].reduce((sum, letter) => (sum * 31 + letter.charCodeAt(0)) % 1_000_003, 7);

/** Plans a vehicle's whole day, from midnight to midnight. */
export const planDay = (vehicle: Vehicle, midnight: number) =>
  vehicle.timetable ? planScheduledDay(vehicle.timetable(midnight), midnight) : planUsualDay(vehicle, midnight);

/** Builds up a day's activities and journeys in chronological order. */
class DayPlan {
  readonly parts: DayPart[] = [];
  /** The time up to which the day has been planned so far. */
  time: number;

  constructor(midnight: number) {
    this.time = midnight;
  }

  stay(status: Status, point: Point, end: number) {
    this.parts.push({ status, begin: this.time, end, metres: 0, speed: 0, from: point, to: point });
    this.time = end;
  }

  drive(journey: Journey) {
    this.parts.push({ begin: this.time, journey });
    this.time += journey.duration;
  }
}

/**
 * Plans a day for a vehicle without a timetable. It visits a few of its usual destinations and returns home, or isn't
 * used at all that day. Generators stay where they are.
 */
function planUsualDay(vehicle: Vehicle, midnight: number) {
  const { home, nearby, farAway } = chooseDestinations(vehicle);
  const dayNumber = Math.round(midnight / (24 * hour));
  const seedStepPerDay = 7919;
  const random = new Random(createSeed(vehicle) + dayNumber * seedStepPerDay);
  const canDrive = !isGenerator(vehicle);
  const day = new DayPlan(midnight);
  let currentPlace = home;
  const stay = (status: Status, end: number) =>
    day.stay(status, canDrive ? places[currentPlace] : vehicle.reports[0].point, end);
  const driveTo = (destination: number) => {
    day.drive(findJourney(currentPlace, destination, random.integer(0, speedFactors.length - 1)));
    currentPlace = destination;
  };

  const visitNextPlace = () => {
    const idleMinutes = canDrive ? random.between(0.5, 4) : random.between(20, 200);
    stay('Idle', day.time + idleMinutes * minute);
    const goesFar = random.chance(0.25) && day.time < midnight + 14 * hour;
    const destinations = (goesFar ? farAway : nearby).filter(destination => destination !== currentPlace);
    if (canDrive) driveTo(random.pick(destinations));
    if (random.chance(0.5)) stay('Idle', day.time + random.between(1, 18) * minute);
    stay('Stop', day.time + random.between(6, 75) * minute);
  };

  const isSunday = new Date(midnight).getDay() === 0;
  const isInUse = random.chance(isSunday ? 0.4 : 0.95);
  if (isInUse) {
    stay('Stop', midnight + random.between(5.3, 9) * hour);
    const maxVisits = random.integer(3, 11);
    for (let visits = 0; visits < maxVisits && day.time < midnight + 17.5 * hour; visits++) visitNextPlace();
    if (currentPlace !== home) driveTo(home);
  }
  stay('Stop', startOfNextDay(midnight));
  return day.parts;
}

/**
 * Plans a day on which a vehicle reaches its stops on schedule. If it's running late or a stop has no valid time, it
 * arrives as early as it can. Skips stops that it couldn't reach before midnight.
 */
function planScheduledDay([home, ...stops]: ScheduledStop[], midnight: number) {
  const day = new DayPlan(midnight);
  const nextMidnight = startOfNextDay(midnight);
  let currentCrossing = home.crossing;
  const stayUntil = (end: number) => {
    const isLongStop = end - day.time > 10 * minute;
    day.stay(isLongStop ? 'Stop' : 'Idle', currentCrossing, end);
  };
  for (const { crossing, dueTime } of stops) {
    if (crossing === currentCrossing) continue;
    const start = currentCrossing;
    const journey = createJourney(() => findRoute(start, crossing));
    const earliestDeparture = day.time + minute / 2;
    const departure = Math.max(earliestDeparture, midnight + parseTimeOfDay(dueTime) - journey.duration);
    if (departure + journey.duration > nextMidnight) continue;
    stayUntil(departure);
    day.drive(journey);
    currentCrossing = crossing;
  }
  stayUntil(nextMidnight);
  return day.parts;
}

/** Converts a time such as "07:15" to milliseconds since midnight. Returns 0 if the text isn't a time. */
function parseTimeOfDay(time: string) {
  const [hours, minutes] = time.split(':').map(Number);
  const timeOfDay = hours * hour + minutes * minute;
  return Number.isNaN(timeOfDay) ? 0 : timeOfDay;
}

const firstDayCache = new WeakMap<Vehicle, DayPart[]>();

/**
 * Plans the day of a vehicle's first report, up to that report. By then, the vehicle must have reached the position in
 * the report, so we replace the end of its usual day with a drive there. Generators don't move, so their day is just
 * cut short.
 */
export function planDayUntilFirstReport(vehicle: Vehicle) {
  const cachedParts = firstDayCache.get(vehicle);
  if (cachedParts) return cachedParts;
  const firstReportTime = vehicle.reports[0].time;
  const usualParts = planDay(vehicle, startOfDay(firstReportTime));
  const parts = isGenerator(vehicle) ? cutOffAt(usualParts, firstReportTime) : endDayAtFirstReport(usualParts, vehicle);
  firstDayCache.set(vehicle, parts);
  return parts;
}

const cutOffAt = (parts: DayPart[], end: number) =>
  parts
    .filter(({ begin }) => begin < end)
    .map(part => ('journey' in part ? part : { ...part, end: Math.min(part.end, end) }));

/**
 * Replaces the end of a day with a drive to the position of the vehicle's first report. The vehicle sets off from the
 * last stop that lets it arrive in time.
 */
function endDayAtFirstReport(parts: DayPart[], vehicle: Vehicle): DayPart[] {
  const [{ time: firstReport, status, point }] = vehicle.reports;
  const isDriving = status === 'Running' || status === 'Overspeed';
  const random = new Random(createSeed(vehicle));
  const minutesSinceArrival = isDriving ? 0 : random.between(1, status === 'Idle' ? 10 : 90);
  const arrival = firstReport - minutesSinceArrival * minute;
  const lastStay: Activity = {
    status: status === 'Idle' ? 'Idle' : 'Stop',
    begin: arrival,
    end: firstReport,
    metres: 0,
    speed: 0,
    from: point,
    to: point,
  };

  const speedFactor = 0.95;
  for (const [i, part] of [...parts.entries()].reverse()) {
    const isEarlierStop = !('journey' in part) && part.begin < arrival;
    if (!isEarlierStop) continue;
    const journey = createJourney(() => findRouteToLeg(part.from as Crossing, vehicle.initialLeg), speedFactor);
    const departure = arrival - journey.duration;
    const isReachableInTime = departure > part.begin;
    if (!isReachableInTime) continue;
    const partsBefore = parts.slice(0, i);
    return [...partsBefore, { ...part, end: departure }, { begin: departure, journey }, lastStay];
  }
  // The vehicle can't get here in time from any of its stops, so assume that it has been here since midnight.
  return [{ ...lastStay, begin: startOfDay(firstReport) }];
}

/** Returns the route to the end of a leg, which may be partway along a road. */
function findRouteToLeg(start: Crossing, leg: Leg) {
  const route = findRoute(start, leg.from as Crossing);
  const lastLeg = route.at(-1);
  // The route may reach the start of the leg from the far end of the same road, and so drive past the destination. If
  // it does, stop at the destination instead.
  const hasPassedDestination = lastLeg?.road === leg.road;
  return hasPassedDestination ? [...route.slice(0, -1), { ...lastLeg, to: leg.to }] : [...route, leg];
}

/** Generators are tracked like vehicles, but stay in one place in the simulated history. */
const isGenerator = ({ record }: Vehicle) => record.icon === 'GENERATOR';

/**
 * The crossings that vehicles without a timetable use as their home and as destinations. Other code refers to them by
 * their index in this list.
 */
const places = streets.places
  .filter(({ kind }) => kind !== 'quarter')
  .flatMap(town => {
    const random = new Random(Math.round(town.x));
    const [count, radius] = town.kind === 'city' ? [60, 8000] : [8, 2000];
    const crossings = streets.crossings.filter(crossing => distance(crossing, town) < radius);
    return Array.from({ length: count }, () => random.pick(crossings));
  });

/** All numbers are indexes into `places`. */
interface Destinations {
  home: number;
  nearby: number[];
  farAway: number[];
}

const destinationCache = new WeakMap<Vehicle, Destinations>();

/** Picks a vehicle's home and its usual destinations. Home is the place closest to its first report. */
function chooseDestinations(vehicle: Vehicle) {
  const cachedDestinations = destinationCache.get(vehicle);
  if (cachedDestinations) return cachedDestinations;
  const random = new Random(createSeed(vehicle));
  const listIndexesByDistance = (point: Point) =>
    places.map((_, i) => i).sort((a, b) => distance(places[a], point) - distance(places[b], point));
  const [home] = listIndexesByDistance(vehicle.reports[0].point);
  const otherIndexes = listIndexesByDistance(places[home]).filter(index => index !== home);
  const isNearby = (index: number) => distance(places[index], places[home]) < 9000;
  const nearbyIndexes = otherIndexes.filter(isNearby);
  const nearbyCount = 6;
  const destinations: Destinations = {
    home,
    // The list is sorted by distance, so pick one place from each sixth of it to get a mix of distances.
    nearby: Array.from({ length: nearbyCount }, (_, i) => {
      const position = (i + random.next()) / nearbyCount;
      return nearbyIndexes[Math.floor(position * nearbyIndexes.length)];
    }),
    farAway: otherIndexes.filter(index => !isNearby(index)).slice(0, 5),
  };
  destinationCache.set(vehicle, destinations);
  return destinations;
}

/** Speeds relative to the usual speed on a road. `planUsualDay` picks one of them at random for each journey. */
const speedFactors = [0.88, 0.95, 1.02, 1.09, 1.16];

const journeyCache: (Journey | undefined)[] = [];

/**
 * Returns the journey between two places, from the cache if possible. Takes indexes into `places` and `speedFactors`.
 */
function findJourney(start: number, end: number, speedIndex: number) {
  const key = (start * places.length + end) * speedFactors.length + speedIndex;
  journeyCache[key] ??= createJourney(() => findRoute(places[start], places[end]), speedFactors[speedIndex]);
  return journeyCache[key];
}

function createJourney(findLegs: () => Leg[], speedFactor = 1): Journey {
  // Recalculate the details each time, because caching them would take too much memory.
  const listDetailedActivities = () => driveAlong(findLegs(), speedFactor);
  const activities = joinActivities(listDetailedActivities());
  return { duration: activities.at(-1)?.end ?? 0, activities, listDetailedActivities };
}

const trafficLights = new Set<Point>(
  streets.crossings.filter(({ roads }) => roads.filter(({ kind }) => kind === 'main').length === 4),
);

/** Simulates a drive along a route. Returns one activity for each road and one for each red light. */
function driveAlong(legs: Leg[], speedFactor: number) {
  const activities: Activity[] = [];
  let time = 0;
  for (const { road, from, to } of legs) {
    const metres = distance(from, to);
    const speed = getMetresPerSecond(road) * speedFactor;
    const kmh = Math.round(speed * 3.6);
    const arrival = time + (metres / speed) * 1000;
    const status = kmh > speedLimit ? 'Overspeed' : 'Running';
    activities.push({ status, begin: time, end: arrival, metres, speed: kmh, from, to });
    time = arrival;

    const redLightDuration = findRedLightDuration(to, speedFactor);
    if (redLightDuration) {
      time += redLightDuration;
      activities.push({ status: 'Idle', begin: arrival, end: time, metres: 0, speed: 0, from: to, to });
    }
  }
  return activities;
}

/**
 * Returns how many milliseconds a vehicle waits at a red light, or 0 if it doesn't have to stop. This only depends on
 * the place and the speed factor, so a journey always takes the same time.
 */
function findRedLightDuration(place: Point, speedFactor: number) {
  const isRed = trafficLights.has(place) && (place.x + speedFactor * 100) % 3 >= 2;
  return isRed ? 15_000 + (Math.abs(place.y) % 50) * 1000 : 0;
}

/** Combines consecutive activities with the same status. */
export function joinActivities(activities: Activity[]) {
  const joinedActivities: Activity[] = [];
  for (const activity of activities) {
    const previous = joinedActivities.at(-1);
    if (previous?.status === activity.status) {
      previous.end = activity.end;
      previous.to = activity.to;
      previous.metres += activity.metres;
      previous.speed = Math.max(previous.speed, activity.speed);
    } else {
      joinedActivities.push({ ...activity });
    }
  }
  return joinedActivities;
}
