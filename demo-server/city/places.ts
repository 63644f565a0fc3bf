import { Content, type Routes } from '../routes.ts';
import { escapeHtml } from '../escape-html.ts';
import { distance, streets, toPoint, toPosition, type Point, type Position, type Road } from './streets.ts';

const middleOf = ({ ends: [from, to] }: Road): Point => ({ x: (from.x + to.x) / 2, y: (from.y + to.y) / 2 });
const nameOf = ({ name, place }: Road) => [name, place].filter(Boolean).join(', ');

/** One entry for each town and quarter, and for each street in each of them. */
const known = new Map<string, Point>([
  ...streets.places.map(place => [place.name, place] as const),
  ...streets.roads.map(road => [nameOf(road), middleOf(road)] as const),
]);

/** Tells addresses for positions and positions for addresses, by the streets that the map shows. */
export function places({ web, thirdParty }: Routes) {
  web.get('/login/company/latlngtoaddress/:lat/:lng/:companyId', ({ params }) =>
    addressAt({ lat: Number(params.lat), lng: Number(params.lng) }),
  );

  thirdParty.get('/places/search', ({ query }) => {
    const words = query.q
      .toLowerCase()
      .split(/[\s,]+/)
      .filter(Boolean);
    return [...known]
      .filter(([name]) => words.every(word => name.toLowerCase().includes(word)))
      .slice(0, Number(query.limit || 10))
      .map(([name, point]) => {
        const { lat, lng } = toPosition(point);
        return { lat: lat.toFixed(6), lon: lng.toFixed(6), display_name: name };
      });
  });

  thirdParty.get(
    '/places/page/maps/dir/',
    ({ query }) => new Content('text/html; charset=utf-8', page(query.origin, `To ${query.destination}`)),
  );
  thirdParty.get('/places/page/*', ({ params }) => new Content('text/html; charset=utf-8', page(params['*'])));
}

const reach = 2000;
const squareOf = ({ x, y }: Point, right = 0, up = 0) =>
  `${Math.floor(x / reach) + right},${Math.floor(y / reach) + up}`;
const squares = new Map<string, Road[]>();
for (const road of streets.roads) {
  const square = squareOf(middleOf(road));
  squares.set(square, [...(squares.get(square) ?? []), road]);
}

/** Nothing where there is no street for two kilometres. */
export function addressAt(position: Position) {
  const point = toPoint(position);
  const near = (road: Road) => distance(middleOf(road), point);
  const around = [-1, 0, 1].flatMap(right => [-1, 0, 1].flatMap(up => squares.get(squareOf(point, right, up)) ?? []));
  const road = around.reduce<Road | undefined>(
    (best, other) => (best && near(best) <= near(other) ? best : other),
    undefined,
  );
  if (!road || near(road) > reach) return '';
  const number = 1 + (Math.abs(Math.round(point.x + point.y)) % 180);
  return `${road.kind === 'highway' ? '' : `${number}, `}${nameOf(road)}`;
}

/** A place on the outside web map site: its address, and the map around it. */
function page(path: string, note = '') {
  const [lat, lng] = path.split('/').at(-1)!.split(',').map(Number);
  const zoom = 16;
  const x = ((lng + 180) / 360) * 2 ** zoom;
  const y = ((1 - Math.log(Math.tan(Math.PI / 4 + (lat * Math.PI) / 360)) / Math.PI) / 2) * 2 ** zoom;
  const tiles = [-2, -1, 0, 1, 2].flatMap(down =>
    [-3, -2, -1, 0, 1, 2, 3].map(right => {
      const [column, row] = [Math.floor(x) + right, Math.floor(y) + down];
      const at = `left:${(column - x) * 256}px;top:${(row - y) * 256}px`;
      return `<img alt="" style="${at}" src="/tiles/vt/lyrs=m&amp;x=${column}&amp;y=${row}&amp;z=${zoom}">`;
    }),
  );
  return `<!doctype html>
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
</html>`;
}
