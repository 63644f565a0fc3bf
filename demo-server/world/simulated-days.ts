/**
 * What vehicles did before the world was created. Most vehicles have a home and some usual destinations, and drive
 * between them all day. Everything follows from the vehicle and the date, so a past day is always the same.
 */
import type { Status } from '@app/services/live/live-record';
import { findRoute, getMetresPerSecond, type Leg } from '../city/find-route.ts';
import { Random } from '../city/random.ts';
import { distance, streets, type Crossing, type Point } from '../city/streets.ts';
import { speedLimit } from '../city/traffic.ts';
import { startOfDay, startOfNextDay } from '../dates.ts';
import type { ScheduledStop, Vehicle } from '../world.ts';

/** A period in which a vehicle did one thing. Times are in milliseconds, like `Date.now()`. */
export interface Activity {
  status: Status;
  begin: number;
  end: number;
  metres: number;
  /** The highest speed, in km/h. */
  speed: number;
  from: Point;
  to: Point;
}

/** A drive from one place to another. Its activities start at 0, because many vehicles share the same journeys. */
interface Journey {
  duration: number;
  /** Joined, so that there is one activity for each change of the status. */
  activities: Activity[];
  /** Returns one activity for each road. */
  listDetailedActivities: () => Activity[];
}

/** A journey on a certain day. `begin` is when it starts. */
export interface PlannedJourney {
  begin: number;
  journey: Journey;
}

export type DayPart = Activity | PlannedJourney;

const minute = 60_000;
const hour = 60 * minute;

/** Returns a number that is always the same for a vehicle, as a seed for its random numbers. */
export const createSeed = ({ record }: Vehicle) =>
  [...record.vin].reduce((sum, letter) => (sum * 31 + letter.charCodeAt(0)) % 1_000_003, 7);

/** Returns what a vehicle does on a whole day, from midnight to midnight. */
export const planDay = (vehicle: Vehicle, midnight: number) =>
  vehicle.timetable ? planScheduledDay(vehicle.timetable(midnight), midnight) : planUsualDay(vehicle, midnight);

/** Collects the parts of a day in the order of time. */
class DayPlan {
  readonly parts: DayPart[] = [];
  /** The end of the last part. */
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

/** Lets a vehicle visit some of its usual destinations and return home in the evening. */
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
 * Lets a vehicle arrive at its stops as scheduled, or as early as it can if a stop has no valid time. Stops that it
 * could only reach after midnight are left out.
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

/** Returns the milliseconds since midnight for a time like "07:15", and 0 for other text. */
function parseTimeOfDay(time: string) {
  const [hours, minutes] = time.split(':').map(Number);
  const timeOfDay = hours * hour + minutes * minute;
  return Number.isNaN(timeOfDay) ? 0 : timeOfDay;
}

const firstDayCache = new WeakMap<Vehicle, DayPart[]>();

/**
 * Returns what a vehicle did on the day on which the world was created, until its first report. The vehicle must then
 * be where it was placed on the map, so the end of its usual day is replaced with a drive to this position.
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
 * Sends the vehicle to the position of its first report. The drive starts at the last stop from which it can arrive in
 * time.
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
  // The vehicle can't arrive in time from any stop, so it has been at this position since midnight.
  return [{ ...lastStay, begin: startOfDay(firstReport) }];
}

/** Returns the route to the end of a leg, which may be in the middle of a road. */
function findRouteToLeg(start: Crossing, leg: Leg) {
  const route = findRoute(start, leg.from as Crossing);
  const lastLeg = route.at(-1);
  // The route may reach the start of the leg on the same road, from the other end. Then it has passed the destination.
  const hasPassedDestination = lastLeg?.road === leg.road;
  return hasPassedDestination ? [...route.slice(0, -1), { ...lastLeg, to: leg.to }] : [...route, leg];
}

/** Generators are tracked like vehicles, but stay where they are. */
const isGenerator = ({ record }: Vehicle) => record.icon === 'GENERATOR';

/** The crossings where vehicles are kept and to which they drive. They are identified by their index in this list. */
const places = streets.places
  .filter(({ kind }) => kind !== 'quarter')
  .flatMap(town => {
    const random = new Random(Math.round(town.x));
    const [count, radius] = town.kind === 'city' ? [60, 8000] : [8, 2000];
    const crossings = streets.crossings.filter(crossing => distance(crossing, town) < radius);
    return Array.from({ length: count }, () => random.pick(crossings));
  });

/** Each number is an index in `places`. */
interface Destinations {
  home: number;
  nearby: number[];
  farAway: number[];
}

const destinationCache = new WeakMap<Vehicle, Destinations>();

/** Returns where a vehicle drives to. Its home is the place closest to its first report. */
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
    // Choose one place from each sixth of the list, which is sorted by distance.
    nearby: Array.from({ length: nearbyCount }, (_, i) => {
      const position = (i + random.next()) / nearbyCount;
      return nearbyIndexes[Math.floor(position * nearbyIndexes.length)];
    }),
    farAway: otherIndexes.filter(index => !isNearby(index)).slice(0, 5),
  };
  destinationCache.set(vehicle, destinations);
  return destinations;
}

/** Some drivers are slower than usual, others are faster. */
const speedFactors = [0.88, 0.95, 1.02, 1.09, 1.16];

const journeyCache: (Journey | undefined)[] = [];

/** Returns the journey between two places. The places and the speed factor are given as indexes of their lists. */
function findJourney(start: number, end: number, speedIndex: number) {
  const key = (start * places.length + end) * speedFactors.length + speedIndex;
  journeyCache[key] ??= createJourney(() => findRoute(places[start], places[end]), speedFactors[speedIndex]);
  return journeyCache[key];
}

function createJourney(findLegs: () => Leg[], speedFactor = 1): Journey {
  // The details are calculated again each time, because they would take too much memory.
  const listDetailedActivities = () => driveAlong(findLegs(), speedFactor);
  const activities = joinActivities(listDetailedActivities());
  return { duration: activities.at(-1)?.end ?? 0, activities, listDetailedActivities };
}

const trafficLights = new Set<Point>(
  streets.crossings.filter(({ roads }) => roads.filter(({ kind }) => kind === 'main').length === 4),
);

/** Returns the activities of a drive along some roads: one for each road, and one for each red light. */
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
 * Returns how long a vehicle waits at a red light, or 0. This depends only on the place and the speed factor, so that a
 * journey is always the same.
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
