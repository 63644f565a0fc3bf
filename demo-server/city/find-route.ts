import { distance, streets, usualSpeed, type Crossing, type Point, type Road } from './streets.ts';

/** A road, or part of one, in the direction of travel. */
export interface Leg {
  road: Road;
  from: Point;
  to: Point;
}

/** Returns the usual driving speed on a road. It varies a little along a street. */
export function getMetresPerSecond({ kind, ends: [{ x, y }] }: Road) {
  const variation = 1 + 0.1 * Math.sin(x / 2300 + y / 1700);
  return (usualSpeed[kind] * variation) / 3.6;
}

export const otherEnd = ({ ends: [start, end] }: Road, crossing: Point): Crossing => (start === crossing ? end : start);

const { crossings } = streets;
/** The route search refers to crossings by index, which makes it fast. */
const crossingIndexes = new Map(crossings.map((crossing, i) => [crossing, i]));
/**
 * The roads that lead away from each crossing, along with the crossing at the other end and the driving time in
 * seconds.
 */
const connectionsByCrossing = crossings.map(from =>
  from.roads.map(road => {
    const to = otherEnd(road, from);
    return { from, to: crossingIndexes.get(to)!, road, seconds: distance(from, to) / getMetresPerSecond(road) };
  }),
);
type Connection = (typeof connectionsByCrossing)[number][number];

/** Caches the results of `findPredecessors` by starting point, because the search is slow. */
const predecessorsByStart = new Map<Crossing, (Connection | undefined)[]>();

/** Returns the fastest route between two crossings. */
export function findRoute(start: Crossing, end: Crossing): Leg[] {
  const predecessors = predecessorsByStart.get(start) ?? findPredecessors(crossingIndexes.get(start)!);
  predecessorsByStart.set(start, predecessors);

  // Follow the route backwards, from its end to its start.
  const legsFromEnd: Leg[] = [];
  let to = end;
  while (to !== start) {
    const { from, road } = predecessors[crossingIndexes.get(to)!]!;
    legsFromEnd.push({ road, from, to });
    to = from;
  }
  return legsFromEnd.reverse();
}

/**
 * Finds the fastest routes from one crossing to all others. Returns the last connection of each route, indexed by the
 * crossing where the route ends.
 */
function findPredecessors(start: number) {
  /** The earliest known arrival at each crossing, in seconds after the start. */
  const arrivalTimes = new Float64Array(crossings.length).fill(Infinity);
  const predecessors = crossings.map((): Connection | undefined => undefined);
  // This is Dijkstra's algorithm, with a list of crossings for each second of driving time instead of a priority queue.
  const crossingsBySecond: (number[] | undefined)[] = [[start]];
  arrivalTimes[start] = 0;
  for (let second = 0; second < crossingsBySecond.length; second++) {
    // A road that takes less than a second would add a crossing to this list during the loop. `for…of` would still
    // visit it.
    for (const crossing of crossingsBySecond[second] ?? []) {
      const wasReachedEarlier = arrivalTimes[crossing] < second;
      if (wasReachedEarlier) continue;
      for (const connection of connectionsByCrossing[crossing]) {
        const { to, seconds } = connection;
        const arrivalTime = arrivalTimes[crossing] + seconds;
        if (arrivalTime >= arrivalTimes[to]) continue;
        arrivalTimes[to] = arrivalTime;
        predecessors[to] = connection;
        (crossingsBySecond[Math.floor(arrivalTime)] ??= []).push(to);
      }
    }
  }
  return predecessors;
}
