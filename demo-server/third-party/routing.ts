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

/** Simulates the directions service, which finds a driving route between two positions. */
export function addDirectionsRoutes({ thirdParty }: Routes) {
  thirdParty.get('/routing/ors/v2/directions/driving-car', ({ query }) => {
    const route = findRouteBetweenPoints(parsePosition(query.start), parsePosition(query.end));
    if (!route) {
      throw new HttpError(404, JSON.stringify({ error: { code: 2010, message: 'There is no road near by' } }));
    }
    const metres = route.slice(1).reduce((sum, point, i) => {
      const previousPoint = route[i];
      return sum + distance(previousPoint, point);
    }, 0);
    const coordinates = route.map(point => {
      const { lat, lng } = toPosition(point);
      return [Number(lng.toFixed(6)), Number(lat.toFixed(6))];
    });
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

/** Parses a position like "78.09,17.78", with the longitude first. */
function parsePosition(text: string) {
  const [lng, lat] = text.split(',').map(Number);
  return toPoint({ lat, lng });
}

/**
 * Returns the shortest route between two points on or near a road, or `undefined` if there is none. This A* search has
 * no priority queue, so it's only fast for short routes, such as those between two reports from a vehicle.
 */
function findRouteBetweenPoints(start: Point, end: Point): Point[] | undefined {
  const startRoad = findNearestRoad(start);
  const endRoad = findNearestRoad(end);
  if (!startRoad || !endRoad) return undefined;
  if (startRoad === endRoad) return [start, end];

  /** The shortest known distance from the start to each crossing. */
  const metresTo = new Map<Crossing, number>(startRoad.ends.map(crossing => [crossing, distance(start, crossing)]));
  const previousCrossing = new Map<Crossing, Crossing>();
  const crossingsToVisit = new Set<Crossing>(startRoad.ends);
  /** Estimates the length of a route through this crossing, assuming a straight line from there to the end. */
  const estimateRouteLength = (crossing: Crossing) => metresTo.get(crossing)! + distance(crossing, end);

  while (crossingsToVisit.size) {
    const crossing = [...crossingsToVisit].reduce((best, other) =>
      estimateRouteLength(other) < estimateRouteLength(best) ? other : best,
    );
    if (endRoad.ends.includes(crossing)) return [start, ...listCrossingsUpTo(crossing, previousCrossing), end];
    crossingsToVisit.delete(crossing);
    for (const road of crossing.roads) {
      const neighbour = otherEnd(road, crossing);
      const metres = metresTo.get(crossing)! + distance(crossing, neighbour);
      if (metres >= (metresTo.get(neighbour) ?? Infinity)) continue;
      metresTo.set(neighbour, metres);
      previousCrossing.set(neighbour, crossing);
      crossingsToVisit.add(neighbour);
    }
  }
  return undefined;
}

/** Reconstructs a route by walking back from its last crossing. Returns the crossings in driving order. */
function listCrossingsUpTo(lastCrossing: Crossing, previousCrossing: Map<Crossing, Crossing>) {
  const crossings: Crossing[] = [];
  let crossing: Crossing | undefined = lastCrossing;
  while (crossing) {
    crossings.unshift(crossing);
    crossing = previousCrossing.get(crossing);
  }
  return crossings;
}

/** Returns the nearest road within 350 metres, or `undefined` if there is none. */
function findNearestRoad(point: Point) {
  let nearestRoad: Road | undefined;
  let shortestDistance = 350;
  for (const road of streets.roads) {
    const metres = distanceToRoad(point, road);
    if (metres >= shortestDistance) continue;
    nearestRoad = road;
    shortestDistance = metres;
  }
  return nearestRoad;
}

function distanceToRoad(point: Point, { ends: [start, end] }: Road) {
  const width = end.x - start.x;
  const height = end.y - start.y;
  // Project the point onto the line through the road, where 0 is the start of the road and 1 is its end. Values outside
  // this range lie beyond the road.
  const fraction = ((point.x - start.x) * width + (point.y - start.y) * height) / (width ** 2 + height ** 2);
  const nearestPoint = pointBetween(start, end, Math.min(1, Math.max(0, fraction)));
  return distance(point, nearestPoint);
}
