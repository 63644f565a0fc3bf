import { distance, streets, toPoint, toPosition, type Crossing, type Point, type Road } from '../city/streets.ts';
import { HttpError, type Routes } from '../routes.ts';

/** Finds ways along the streets, like the open directions services. */
export function routing({ thirdParty }: Routes) {
  thirdParty.get('/routing/ors/v2/directions/driving-car', ({ query }) => {
    const [from, to] = [query.start, query.end].map(text => {
      const [lng, lat] = text.split(',').map(Number);
      return toPoint({ lat, lng });
    });
    const way = wayAlong(from, to);
    if (!way) throw new HttpError(404, JSON.stringify({ error: { code: 2010, message: 'There is no road near by' } }));
    const metres = way.slice(1).reduce((sum, point, i) => sum + distance(way[i], point), 0);
    const coordinates = way.map(toPosition).map(({ lat, lng }) => [lng, lat].map(part => Number(part.toFixed(6))));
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

/** The shortest way between two places by a road. Made for the few streets between two reports of a vehicle. */
function wayAlong(from: Point, to: Point) {
  const [start, end] = [from, to].map(roadAt);
  if (!start || !end) return undefined;
  if (start === end) return [from, to];

  const driven = new Map<Crossing, number>(start.ends.map(crossing => [crossing, distance(from, crossing)]));
  const before = new Map<Crossing, Crossing>();
  const open = new Set<Crossing>(start.ends);
  const whole = (crossing: Crossing) => driven.get(crossing)! + distance(crossing, to);
  while (open.size) {
    const next = [...open].reduce((best, other) => (whole(other) < whole(best) ? other : best));
    if (end.ends.includes(next)) {
      const way: Point[] = [to];
      for (let at: Crossing | undefined = next; at; at = before.get(at)) way.unshift(at);
      return [from, ...way];
    }
    open.delete(next);
    for (const road of next.roads) {
      const reached = road.ends[road.ends[0] === next ? 1 : 0];
      const metres = driven.get(next)! + distance(next, reached);
      if (metres >= (driven.get(reached) ?? Infinity)) continue;
      driven.set(reached, metres);
      before.set(reached, next);
      open.add(reached);
    }
  }
  return undefined;
}

/** Positions are told to the centimetre, so whoever is on a road is very near to its middle line. */
function roadAt(point: Point) {
  const near = (road: Road) => {
    const [a, b] = road.ends;
    const [width, height] = [b.x - a.x, b.y - a.y];
    const share = ((point.x - a.x) * width + (point.y - a.y) * height) / (width ** 2 + height ** 2);
    const along = Math.min(1, Math.max(0, share));
    return distance(point, { x: a.x + along * width, y: a.y + along * height });
  };
  let [best, least]: [Road | undefined, number] = [undefined, 350];
  for (const road of streets.roads) {
    const metres = near(road);
    if (metres < least) [best, least] = [road, metres];
  }
  return best;
}
