import { distance, streets, usualSpeed, type Crossing, type Point, type Road } from './streets.ts';

/** A road, or a part of it, in the direction that it is driven. */
export interface Leg {
  road: Road;
  from: Point;
  to: Point;
}

/** Metres in a second, as people usually drive there: faster and slower along one road, not from corner to corner. */
export const metresPerSecond = ({ kind, ends: [{ x, y }] }: Road) =>
  (usualSpeed[kind] * (1 + 0.1 * Math.sin(x / 2300 + y / 1700))) / 3.6;

const { crossings } = streets;
const numbers = new Map(crossings.map((crossing, i) => [crossing, i]));
/** By the numbers of the crossings. */
const exits = crossings.map(from =>
  from.roads.map(road => {
    const to = road.ends[road.ends[0] === from ? 1 : 0];
    return { from, to: numbers.get(to)!, road, seconds: distance(from, to) / metresPerSecond(road) };
  }),
);
type Exit = (typeof exits)[number][number];
const found = new Map<Crossing, (Exit | undefined)[]>();

/** The quickest way between two crossings, from anywhere to anywhere. */
export function findRoute(start: Crossing, end: Crossing): Leg[] {
  let reachedBy = found.get(start);
  if (!reachedBy) found.set(start, (reachedBy = explore(numbers.get(start)!)));
  const legs: Leg[] = [];
  for (let to = end; to !== start; to = legs.at(-1)!.from as Crossing) {
    const { from, road } = reachedBy[numbers.get(to)!]!;
    legs.push({ road, from, to });
  }
  return legs.reverse();
}

/** How each crossing is reached soonest. Crossings wait for their turn by the second. */
function explore(start: number) {
  const reached = new Float64Array(crossings.length).fill(Infinity);
  const reachedBy = crossings.map((): Exit | undefined => undefined);
  const due: (number[] | undefined)[] = [[start]];
  reached[start] = 0;
  for (let second = 0; second < due.length; second++) {
    for (const from of due[second] ?? []) {
      if (reached[from] < second) continue;
      for (const exit of exits[from]) {
        const arrival = reached[from] + exit.seconds;
        if (arrival >= reached[exit.to]) continue;
        reached[exit.to] = arrival;
        reachedBy[exit.to] = exit;
        (due[Math.floor(arrival)] ??= []).push(exit.to);
      }
    }
  }
  return reachedBy;
}
