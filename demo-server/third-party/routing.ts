import { otherEnd } from '../city/find-route.ts';
import {
  distance,
  pointBetween,
  streets,
  toPoint,
  toPosition,
  type Crossing,
  type Point,
  type Road,
} from '../city/streets.ts';
import { HttpError, type Routes } from '../routes.ts';

/** The directions service, which finds the route between two positions. */
export function routing({ thirdParty }: Routes) {
  thirdParty.get('/routing/ors/v2/directions/driving-car', ({ query }) => {
    const [start, end] = [query.start, query.end].map(position => {
      const [lng, lat] = position.split(',').map(Number);
      return toPoint({ lat, lng });
    });
    const route = findRouteBetweenPoints(start, end);
    if (!route)
      throw new HttpError(404, JSON.stringify({ error: { code: 2010, message: 'There is no road near by' } }));
    const metres = route.slice(1).reduce((sum, point, i) => sum + distance(route[i], point), 0);
    const coordinates = route.map(toPosition).map(({ lat, lng }) => [lng, lat].map(part => Number(part.toFixed(6))));
    return {
      type: 'FeatureCollection',
      features: [
        {
          type: 'Feature',
          properties: { summary: { distance: Math.round(metres * 10) / 10 } },
          geometry: { type: 'LineString', coordinates },
        },
      ],
    };
  });
}

/**
 * Returns the shortest route between two points on or near a road. The search (A*) is only fast for short routes, such as
 * those between two reports of a vehicle.
 */
function findRouteBetweenPoints(start: Point, end: Point): Point[] | undefined {
  const [startRoad, endRoad] = [start, end].map(findRoadAt);
  if (!startRoad || !endRoad) return undefined;
  if (startRoad === endRoad) return [start, end];

  const metresTo = new Map<Crossing, number>(startRoad.ends.map(crossing => [crossing, distance(start, crossing)]));
  const previousCrossing = new Map<Crossing, Crossing>();
  const candidates = new Set<Crossing>(startRoad.ends);
  const minMetresThrough = (crossing: Crossing) => metresTo.get(crossing)! + distance(crossing, end);
  while (candidates.size) {
    const crossing = [...candidates].reduce((best, other) =>
      minMetresThrough(other) < minMetresThrough(best) ? other : best,
    );
    if (endRoad.ends.includes(crossing)) return [start, ...followBack(crossing, previousCrossing), end];
    candidates.delete(crossing);
    for (const road of crossing.roads) {
      const neighbour = otherEnd(road, crossing);
      const metres = metresTo.get(crossing)! + distance(crossing, neighbour);
      if (metres >= (metresTo.get(neighbour) ?? Infinity)) continue;
      metresTo.set(neighbour, metres);
      previousCrossing.set(neighbour, crossing);
      candidates.add(neighbour);
    }
  }
  return undefined;
}

/** Returns all crossings up to the last one, in driving order. */
function followBack(lastCrossing: Crossing, previousCrossing: Map<Crossing, Crossing>) {
  const crossings: Crossing[] = [];
  for (let crossing: Crossing | undefined = lastCrossing; crossing; crossing = previousCrossing.get(crossing))
    crossings.unshift(crossing);
  return crossings;
}

/** Returns the nearest road within 350 metres. */
function findRoadAt(point: Point) {
  let nearestRoad: Road | undefined;
  let shortestDistance = 350;
  for (const road of streets.roads) {
    const metres = distanceToRoad(point, road);
    if (metres < shortestDistance) [nearestRoad, shortestDistance] = [road, metres];
  }
  return nearestRoad;
}

function distanceToRoad(point: Point, { ends: [start, end] }: Road) {
  const [width, height] = [end.x - start.x, end.y - start.y];
  const share = ((point.x - start.x) * width + (point.y - start.y) * height) / (width ** 2 + height ** 2);
  return distance(point, pointBetween(start, end, Math.min(1, Math.max(0, share))));
}
