/**
 * What vehicles did on past days, the same each time it is asked: on their rounds until the world began, and from then
 * on what they have reported. Everything that tells of the past is read off here: tracks, charts, alerts, reports.
 */
import type { Status } from '@app/services/live/live-record';
import { Random } from '../city/random.ts';
import { distance, streets, type Crossing, type Point } from '../city/streets.ts';
import { speedLimit } from '../city/traffic.ts';
import { metresPerSecond, findRoute, type Leg } from '../city/ways.ts';
import { formatHours, startOfDay } from '../dates.ts';
import type { Vehicle } from '../world.ts';

/** A time in which a vehicle did one thing. */
export interface Activity {
  status: Status;
  /** As `Date` counts. */
  begin: number;
  end: number;
  metres: number;
  /** The highest one, in km/h. */
  speed: number;
  from: Point;
  to: Point;
}

/** What a vehicle did from one time to another, without gaps. Nobody knows the future. */
export const listActivities = (vehicle: Vehicle, from: number, to: number) => join(history(vehicle, from, to, false));

/** The same crossing by crossing. */
export const listDetailedActivities = (vehicle: Vehicle, from: number, to: number) => history(vehicle, from, to, true);

export function sumActivities(list: Activity[]) {
  const sum = { metres: 0, topSpeed: 0, time: {} as Partial<Record<Status, number>> };
  for (const { status, begin, end, metres, speed } of list) {
    sum.metres += metres;
    sum.topSpeed = Math.max(sum.topSpeed, speed);
    sum.time[status] = (sum.time[status] ?? 0) + end - begin;
  }
  return sum;
}

const past = new WeakMap<Vehicle, Map<number, ReturnType<typeof sumActivities>>>();

/** The totals of a day, by its midnight. Those of past days are kept. */
export function sumActivitiesOfDay(vehicle: Vehicle, day: number) {
  const kept = past.get(vehicle) ?? new Map<number, ReturnType<typeof sumActivities>>();
  past.set(vehicle, kept);
  const found = kept.get(day);
  if (found) return found;
  const end = startOfDay(day, 1);
  const sum = sumActivities(listActivities(vehicle, day, end));
  if (end < Date.now()) kept.set(day, sum);
  return sum;
}

/** Lets the live record tell how long the engine has run today, and the vehicle has been doing what it does. */
export function updateDurations(vehicle: Vehicle) {
  const { record, reports } = vehicle;
  if (!reports.length) return;
  const now = Date.now();
  const { Running = 0, Overspeed = 0, Idle = 0 } = sumActivitiesOfDay(vehicle, startOfDay(now)).time;
  record.engineHours = formatHours(Running + Overspeed + Idle);
  vehicle.statusSince ??= listActivities(vehicle, startOfDay(reports.at(-1)!.time, -1), now).at(-1)?.begin ?? now;
  record.timeDifference = formatHours(now - vehicle.statusSince);
}

/** The odometer in metres, as it stood at a time. */
export const odometerAt = (vehicle: Vehicle, time: number) =>
  Math.max(0, vehicle.record.odometer - Math.round(sumActivities(listActivities(vehicle, time, Date.now())).metres));

function history(vehicle: Vehicle, after: number, to: number, isFine: boolean) {
  const { reports, record, installedAt } = vehicle;
  if (!reports.length) return [];
  const list: Activity[] = [];
  const from = Math.max(after, Date.parse(installedAt));
  const until = Math.min(to, Date.now());
  const add = (part: Activity) => {
    if (part.end === part.begin && !part.metres) return;
    if (part.begin >= from && part.end <= until) list.push(part);
    else if (part.begin < until && part.end > from) list.push(cut(part, from, until));
  };

  const [{ time: joined }] = reports;
  for (let day = startOfDay(from); day < Math.min(until, joined); day = startOfDay(day, 1)) {
    const isLast = startOfDay(joined) === day;
    for (const part of isLast ? lastRounds(vehicle) : rounds(vehicle, day)) {
      if (!('journey' in part)) add(isLast ? { ...part } : part);
      else {
        const { begin, journey } = part;
        const isWhole = begin >= from && begin + journey.duration <= until;
        const parts = isWhole && !isFine ? journey.stretches : drive(journey.legs(), journey.haste);
        for (const { status, begin: after, end, metres, speed, from, to } of parts)
          add({ status, begin: begin + after, end: begin + end, metres, speed, from, to });
      }
    }
  }

  reports.slice(1).forEach(({ time: end, status, speed, metres, point: to }, i) => {
    const { time: begin, point: from } = reports[i];
    add({ status, begin, end, metres, speed, from, to });
  });
  const { time: begin, point } = reports.at(-1)!;
  add({ status: record.status, begin, end: Date.now(), metres: 0, speed: record.speed, from: point, to: point });
  return list;
}

function cut(part: Activity, from: number, to: number): Activity {
  const [begin, end] = [Math.max(part.begin, from), Math.min(part.end, to)];
  const at = (time: number): Point => {
    const share = (time - part.begin) / (part.end - part.begin);
    return { x: part.from.x + (part.to.x - part.from.x) * share, y: part.from.y + (part.to.y - part.from.y) * share };
  };
  const metres = (part.metres * (end - begin)) / (part.end - part.begin);
  return { ...part, begin, end, metres, from: at(begin), to: at(end) };
}

function join(list: Activity[]) {
  const joined: Activity[] = [];
  for (const part of list) {
    const last = joined.at(-1);
    if (last?.status !== part.status) joined.push(part);
    else {
      last.end = part.end;
      last.to = part.to;
      last.metres += part.metres;
      last.speed = Math.max(last.speed, part.speed);
    }
  }
  return joined;
}

/** Where vehicles are kept and sent to. */
const stations = streets.places
  .filter(({ kind }) => kind !== 'quarter')
  .flatMap(town => {
    const random = new Random(Math.round(town.x));
    const [count, radius] = town.kind === 'city' ? [60, 8000] : [8, 2000];
    const crossings = streets.crossings.filter(crossing => distance(crossing, town) < radius);
    return Array.from({ length: count }, () => random.pick(crossings));
  });
/** Where many wait for the lights. */
const lights = new Set<Point>(
  streets.crossings.filter(({ roads }) => roads.filter(({ kind }) => kind === 'main').length === 4),
);
/** How much faster than others somebody drives. */
const hastes = [0.88, 0.95, 1.02, 1.09, 1.16];

interface Journey {
  haste: number;
  /** Milliseconds */
  duration: number;
  /** These begin at 0. */
  stretches: Activity[];
  legs: () => Leg[];
}

type Part = Activity | { begin: number; journey: Journey };

const known: (Journey | undefined)[] = [];

function journeyBetween(from: number, to: number, haste: number) {
  const key = (from * stations.length + to) * hastes.length + haste;
  return (known[key] ??= createJourney(() => findRoute(stations[from], stations[to]), hastes[haste]));
}

function createJourney(legs: () => Leg[], haste: number): Journey {
  const list = join(drive(legs(), haste));
  return { haste, duration: list.at(-1)?.end ?? 0, stretches: list, legs };
}

function drive(legs: Leg[], haste: number) {
  const list: Activity[] = [];
  let time = 0;
  for (const { road, from, to } of legs) {
    const metres = distance(from, to);
    const speed = metresPerSecond(road) * haste;
    const kmh = Math.round(speed * 3.6);
    const end = time + (metres / speed) * 1000;
    list.push({ status: kmh > speedLimit ? 'Overspeed' : 'Running', begin: time, end, metres, speed: kmh, from, to });
    time = end;
    if (!lights.has(to) || (to.x + haste * 100) % 3 < 2) continue;
    time += 15_000 + (Math.abs(to.y) % 50) * 1000;
    list.push({ status: 'Idle', begin: end, end: time, metres: 0, speed: 0, from: to, to });
  }
  return list;
}

interface Habits {
  home: number;
  /** Where it usually goes, and where it is sent now and then. */
  near: number[];
  far: number[];
}

const habits = new WeakMap<Vehicle, Habits>();

/** Lets each vehicle have chances of its own. */
export const seedOf = ({ record }: Vehicle) =>
  [...record.vin].reduce((sum, letter) => (sum * 31 + letter.charCodeAt(0)) % 1_000_003, 7);

function habitsOf(vehicle: Vehicle) {
  const found = habits.get(vehicle);
  if (found) return found;
  const random = new Random(seedOf(vehicle));
  const from = (point: Point) => (number: number) => distance(stations[number], point);
  const sorted = (point: Point) => stations.map((_, i) => i).sort((a, b) => from(point)(a) - from(point)(b));
  const home = sorted(vehicle.reports[0].point)[0];
  const others = sorted(stations[home]).filter(number => number !== home);
  const isNear = (number: number) => from(stations[home])(number) < 9000;
  const near = others.filter(isNear);
  const created = {
    home,
    near: Array.from({ length: 6 }, (_, i) => near[Math.floor(((i + random.next()) * near.length) / 6)]),
    far: others.filter(number => !isNear(number)).slice(0, 5),
  };
  habits.set(vehicle, created);
  return created;
}

const minute = 60_000;
const hour = 60 * minute;

/** A day from midnight to midnight. Vehicles are back home before it ends. */
function rounds(vehicle: Vehicle, midnight: number) {
  if (vehicle.timetable) return service(vehicle.timetable(midnight), midnight);
  const { home, near, far } = habitsOf(vehicle);
  const random = new Random(seedOf(vehicle) + Math.round(midnight / 24 / hour) * 7919);
  const isFixed = vehicle.record.icon === 'GENERATOR';
  const parts: Part[] = [];
  let time = midnight;
  let at = home;
  const stay = (status: Status, end: number) => {
    const point = isFixed ? vehicle.reports[0].point : stations[at];
    parts.push({ status, begin: time, end, metres: 0, speed: 0, from: point, to: point });
    time = end;
  };
  const go = (to: number) => {
    const journey = journeyBetween(at, to, random.integer(0, hastes.length - 1));
    parts.push({ begin: time, journey });
    time += journey.duration;
    at = to;
  };

  if (random.chance(new Date(midnight).getDay() ? 0.95 : 0.4)) {
    stay('Stop', midnight + random.between(5.3, 9) * hour);
    for (let visits = random.integer(3, 11); visits && time < midnight + 17.5 * hour; visits--) {
      stay('Idle', time + (isFixed ? random.between(20, 200) : random.between(0.5, 4)) * minute);
      const isFar = random.chance(0.25) && time < midnight + 14 * hour;
      if (!isFixed) go(random.pick((isFar ? far : near).filter(number => number !== at)));
      if (random.chance(0.5)) stay('Idle', time + random.between(1, 18) * minute);
      stay('Stop', time + random.between(6, 75) * minute);
    }
    if (at !== home) go(home);
  }
  stay('Stop', startOfDay(midnight, 1));
  return parts;
}

/** A day by a timetable. What it leaves open follows at once. */
function service([home, ...calls]: ReturnType<NonNullable<Vehicle['timetable']>>, midnight: number) {
  const parts: Part[] = [];
  const end = startOfDay(midnight, 1);
  let [time, at] = [midnight, home.corner];
  const stay = (until: number) => {
    const status = until - time > 10 * minute ? 'Stop' : 'Idle';
    parts.push({ status, begin: time, end: until, metres: 0, speed: 0, from: at, to: at });
    time = until;
  };
  for (const { corner, due } of calls) {
    if (corner === at) continue;
    const from = at;
    const journey = createJourney(() => findRoute(from, corner), 1);
    const [hours, minutes] = due.split(':').map(Number);
    const leaves = Math.max(time + minute / 2, midnight + (hours * hour + minutes * minute || 0) - journey.duration);
    if (leaves + journey.duration > end) continue;
    stay(leaves);
    parts.push({ begin: time, journey });
    time += journey.duration;
    at = corner;
  }
  stay(end);
  return parts;
}

const lastDays = new WeakMap<Vehicle, Part[]>();

/** The day on which the world began: the rounds end where the vehicle was at that moment. */
function lastRounds(vehicle: Vehicle) {
  const found = lastDays.get(vehicle);
  if (found) return found;
  const [{ time: joined, status, point }] = vehicle.reports;
  const random = new Random(seedOf(vehicle));
  const isDriving = status === 'Running' || status === 'Overspeed';
  const arrival = joined - (isDriving ? 0 : random.between(1, status === 'Idle' ? 10 : 90) * minute);
  const parts = rounds(vehicle, startOfDay(joined));
  const here = { metres: 0, speed: 0, from: point, to: point };
  const stand: Part = { ...here, status: status === 'Idle' ? 'Idle' : 'Stop', begin: arrival, end: joined };

  let last: Part[] = [{ ...stand, begin: startOfDay(joined) }];
  if (vehicle.record.icon === 'GENERATOR') {
    last = parts
      .filter(({ begin }) => begin < joined)
      .map(part => ('journey' in part ? part : { ...part, end: Math.min(part.end, joined) }));
  } else {
    for (const [i, part] of [...parts.entries()].reverse()) {
      if ('journey' in part || part.begin >= arrival) continue;
      const journey = createJourney(() => wayTo(part.from as Crossing, vehicle.initialLeg), hastes[1]);
      const leaves = arrival - journey.duration;
      if (leaves <= part.begin) continue;
      last = [...parts.slice(0, i), { ...part, end: leaves }, { begin: leaves, journey }, stand];
      break;
    }
  }
  lastDays.set(vehicle, last);
  return last;
}

/** Somewhere on a road, by whichever end comes first. */
function wayTo(start: Crossing, approach: Leg) {
  const way = findRoute(start, approach.from as Crossing);
  const last = way.at(-1);
  return last?.road === approach.road ? [...way.slice(0, -1), { ...last, to: approach.to }] : [...way, approach];
}
