import { distance, streets, usualSpeed, type Crossing, type Point, type Road } from './streets.ts';

/** A road, or a part of it, in the direction in which a vehicle drives. */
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
/** Crossings are identified by their index, which makes the search for routes fast. */
const crossingIndexes = new Map(crossings.map((crossing, i) => [crossing, i]));
/** The roads that start at each crossing, with the next crossing and the driving time. */
const connectionsByCrossing = crossings.map(from =>
  from.roads.map(road => {
    const to = otherEnd(road, from);
    return { from, to: crossingIndexes.get(to)!, road, seconds: distance(from, to) / getMetresPerSecond(road) };
  }),
);
type Connection = (typeof connectionsByCrossing)[number][number];

/** Cached results of `findPredecessors` by starting point, because the search takes long. */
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
 * Finds the fastest routes from one crossing to all others. Returns the last connection of each route, by the index of
 * the crossing where the route ends.
 */
function findPredecessors(start: number) {
  /** Seconds after the start, by crossing. */
  const arrivalTimes = new Float64Array(crossings.length).fill(Infinity);
  const predecessors = crossings.map((): Connection | undefined => undefined);
  // Dijkstra's algorithm. In place of a priority queue, it has a list of crossings to visit for each second.
  const crossingsBySecond: (number[] | undefined)[] = [[start]];
  arrivalTimes[start] = 0;
  for (let second = 0; second < crossingsBySecond.length; second++) {
    // Roads that take less than a second add crossings to the list that is being visited.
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
