import { distance, streets, usualSpeed, type Crossing, type Point, type Road } from './streets.ts';

/** A road, or a part of it, in the direction in which a vehicle drives. */
export interface Leg {
  road: Road;
  from: Point;
  to: Point;
}

/** Returns the usual driving speed, which varies a little along a street. */
export function metresPerSecond({ kind, ends: [{ x, y }] }: Road) {
  const variation = 1 + 0.1 * Math.sin(x / 2300 + y / 1700);
  return (usualSpeed[kind] * variation) / 3.6;
}

export const otherEnd = ({ ends: [start, end] }: Road, crossing: Point): Crossing => (start === crossing ? end : start);

const { crossings } = streets;
/** Crossings are identified by their index, which makes the search for routes fast. */
const crossingIndexes = new Map(crossings.map((crossing, i) => [crossing, i]));
/** The roads that start at each crossing. */
const exits = crossings.map(from =>
  from.roads.map(road => {
    const to = otherEnd(road, from);
    return { from, to: crossingIndexes.get(to)!, road, seconds: distance(from, to) / metresPerSecond(road) };
  }),
);
type Exit = (typeof exits)[number][number];

/** The results of `findLastRoads` by starting point, because the search takes long. */
const knownLastRoads = new Map<Crossing, (Exit | undefined)[]>();

/** Returns the fastest route between two crossings. */
export function findRoute(start: Crossing, end: Crossing): Leg[] {
  let lastRoads = knownLastRoads.get(start);
  if (!lastRoads) {
    lastRoads = findLastRoads(crossingIndexes.get(start)!);
    knownLastRoads.set(start, lastRoads);
  }
  // Follow the route backwards, from its end to its start.
  const legs: Leg[] = [];
  for (let to = end; to !== start; to = legs.at(-1)!.from as Crossing) {
    const { from, road } = lastRoads[crossingIndexes.get(to)!]!;
    legs.push({ road, from, to });
  }
  return legs.reverse();
}

/** Finds the fastest routes to all crossings. Returns the last road of each route, by the index of its crossing. */
function findLastRoads(start: number) {
  const arrivalTimes = new Float64Array(crossings.length).fill(Infinity);
  const lastRoads = crossings.map((): Exit | undefined => undefined);
  // Dijkstra's algorithm, with the crossings that are still to be visited in a list for each second.
  const reachedInSecond: (number[] | undefined)[] = [[start]];
  arrivalTimes[start] = 0;
  for (let second = 0; second < reachedInSecond.length; second++) {
    for (const from of reachedInSecond[second] ?? []) {
      const wasReachedEarlier = arrivalTimes[from] < second;
      if (wasReachedEarlier) continue;
      for (const exit of exits[from]) {
        const arrivalTime = arrivalTimes[from] + exit.seconds;
        if (arrivalTime >= arrivalTimes[exit.to]) continue;
        arrivalTimes[exit.to] = arrivalTime;
        lastRoads[exit.to] = exit;
        (reachedInSecond[Math.floor(arrivalTime)] ??= []).push(exit.to);
      }
    }
  }
  return lastRoads;
}
