import { escapeHtml } from '../escape-html.ts';
import { Content, type Routes } from '../routes.ts';
import {
  distance,
  pointBetween,
  projectLatitude,
  streets,
  toPoint,
  toPosition,
  type Point,
  type Position,
  type Road,
} from './streets.ts';

const findMiddle = ({ ends: [start, end] }: Road) => pointBetween(start, end, 0.5);
/** Returns a name like "Garden Road, Neemnagar, Suvarnapur". */
const formatFullName = ({ name, place }: Road) => [name, place].filter(Boolean).join(', ');

/** Towns, quarters and streets by name. A street that passes through several quarters has an entry for each of them. */
const searchablePlaces = new Map<string, Point>([
  ...streets.places.map(place => [place.name, place] as const),
  ...streets.roads.map(road => [formatFullName(road), findMiddle(road)] as const),
]);

/** Endpoints for finding the address of a position, searching for places, and showing a position on a web page. */
export function addPlaceRoutes({ web, thirdParty }: Routes) {
  web.get('/login/company/latlngtoaddress/:lat/:lng/:companyId', ({ params }) =>
    addressAt({ lat: Number(params.lat), lng: Number(params.lng) }),
  );

  thirdParty.get('/places/search', ({ query }) => {
    const words = query.q
      .toLowerCase()
      .split(/[\s,]+/)
      .filter(Boolean);
    return [...searchablePlaces]
      .filter(([name]) => words.every(word => name.toLowerCase().includes(word)))
      .slice(0, Number(query.limit || 10))
      .map(([name, point]) => {
        const { lat, lng } = toPosition(point);
        return { lat: lat.toFixed(6), lon: lng.toFixed(6), display_name: name };
      });
  });

  thirdParty.get('/places/page/maps/dir/', ({ query }) => buildMapPage(query.origin, `To ${query.destination}`));
  thirdParty.get('/places/page/*', ({ params }) => {
    const position = params['*'].split('/').at(-1)!;
    return buildMapPage(position);
  });
}

/** Metres */
const searchRadius = 2000;

/** Roads grouped by the map square that contains their midpoint, so `addressAt` only has to check the roads nearby. */
const roadsBySquare = new Map<string, Road[]>();
const squareSize = searchRadius;
/** Returns the key of the square that contains a point. The offsets select a neighbouring square instead. */
const findSquare = ({ x, y }: Point, columnOffset = 0, rowOffset = 0) =>
  `${Math.floor(x / squareSize) + columnOffset},${Math.floor(y / squareSize) + rowOffset}`;
for (const road of streets.roads) {
  const square = findSquare(findMiddle(road));
  roadsBySquare.set(square, [...(roadsBySquare.get(square) ?? []), road]);
}

/** Returns the address of the nearest road, or an empty string if there is none within two kilometres. */
export function addressAt(position: Position) {
  const point = toPoint(position);
  const road = findNearestRoad(point);
  if (!road) return '';
  if (road.kind === 'highway') return formatFullName(road);
  // Derive the house number from the position, so a place always has the same address.
  const highestHouseNumber = 180;
  const houseNumber = 1 + (Math.abs(Math.round(point.x + point.y)) % highestHouseNumber);
  return `${houseNumber}, ${formatFullName(road)}`;
}

function findNearestRoad(point: Point) {
  const offsets = [-1, 0, 1];
  const nearbySquares = offsets.flatMap(column => offsets.map(row => findSquare(point, column, row)));
  let nearestRoad: Road | undefined;
  let shortestDistance = Infinity;
  for (const road of nearbySquares.flatMap(square => roadsBySquare.get(square) ?? [])) {
    const distanceToRoad = distance(findMiddle(road), point);
    if (distanceToRoad >= shortestDistance) continue;
    nearestRoad = road;
    shortestDistance = distanceToRoad;
  }
  return shortestDistance <= searchRadius ? nearestRoad : undefined;
}

/**
 * Converts a position to tile coordinates, counted from the top left corner of the world map. The fractional part is
 * the position within the tile.
 */
const toTileCoordinates = ({ lat, lng }: Position, zoom: number) => ({
  exactColumn: ((lng + 180) / 360) * 2 ** zoom,
  exactRow: ((1 - projectLatitude(lat) / Math.PI) / 2) * 2 ** zoom,
});

/**
 * Builds a page of the third-party map website. It shows the address of a position such as "17.79,78.09", and the map
 * around it.
 */
function buildMapPage(position: string, note = '') {
  const [lat, lng] = position.split(',').map(Number);
  const zoom = 16;
  const tileSize = 256;
  const { exactColumn, exactRow } = toTileCoordinates({ lat, lng }, zoom);
  const tiles = [-2, -1, 0, 1, 2].flatMap(rowOffset =>
    [-3, -2, -1, 0, 1, 2, 3].map(columnOffset => {
      const column = Math.floor(exactColumn) + columnOffset;
      const row = Math.floor(exactRow) + rowOffset;
      const style = `left:${(column - exactColumn) * tileSize}px;top:${(row - exactRow) * tileSize}px`;
      return `<img alt="" style="${style}" src="/tiles/vt/lyrs=m&amp;x=${column}&amp;y=${row}&amp;z=${zoom}">`;
    }),
  );
  return new Content(
    'text/html; charset=utf-8',
    `<!doctype html>
<html lang="en">
<meta charset="utf-8">
<title>${lat}, ${lng}</title>
<style>
  body { margin: 0; height: 100vh; overflow: hidden; font: 16px system-ui, sans-serif }
  div { position: absolute; left: 50%; top: 50% }
  img { position: absolute }
  i { position: absolute; margin: -9px; width: 12px; height: 12px; border: 3px solid #fff; border-radius: 50%; background: #c5221f; box-shadow: 0 1px 4px #0006 }
  p { position: absolute; margin: 1rem; padding: .75rem 1rem; background: #fff; border-radius: 8px; box-shadow: 0 1px 6px #0003 }
</style>
<div>${tiles.join('')}<i></i></div>
<p>${escapeHtml(addressAt({ lat, lng })) || 'No address'}<br>${lat}, ${lng}<br>${escapeHtml(note)}</p>
</html>`,
  );
}
