import { Random } from './random.ts';
import { Content, HttpError, type Routes } from '../routes.ts';
import { distance, streets, toPoint, type Line, type Place, type Point, type RoadKind } from './streets.ts';

interface Style {
  land: string;
  town: string;
  house: string;
  park: string;
  water: string;
  label: string;
  halo: string;
  roads: Record<RoadKind, { fill: string; edge: string }>;
}

const roadMap: Style = {
  land: '#f5f4ef',
  town: '#eeece6',
  house: '#e2dfd8',
  park: '#d9e8cf',
  water: '#b9d7e6',
  label: '#5f6368',
  halo: '#ffffff',
  roads: {
    highway: { fill: '#f6d59a', edge: '#dcb574' },
    main: { fill: '#fdf0cd', edge: '#dfcfa6' },
    side: { fill: '#ffffff', edge: '#d8d4ca' },
    lane: { fill: '#ffffff', edge: '#dfdcd3' },
  },
};

/** Stands in for pictures from above, with the names on them. */
const hybridMap: Style = {
  land: '#3d4b38',
  town: '#555a4f',
  house: '#8b877c',
  park: '#40603b',
  water: '#24404f',
  label: '#ffffff',
  halo: '#1e241c',
  roads: {
    highway: { fill: '#d9b568', edge: '#6b5c3c' },
    main: { fill: '#c9bd96', edge: '#6a6753' },
    side: { fill: '#9b9c94', edge: '#4b4e46' },
    lane: { fill: '#84867e', edge: '#4b4e46' },
  },
};

/** The least important ones first, so that the others are drawn over them. */
const roadKinds: { kind: RoadKind; metres: number; leastPixels: number; shownFrom: number; namedFrom: number }[] = [
  { kind: 'lane', metres: 8, leastPixels: 0.9, shownFrom: 13, namedFrom: 17 },
  { kind: 'side', metres: 13, leastPixels: 1.2, shownFrom: 12, namedFrom: 16 },
  { kind: 'main', metres: 20, leastPixels: 1.5, shownFrom: 10, namedFrom: 15 },
  { kind: 'highway', metres: 24, leastPixels: 1.5, shownFrom: 5, namedFrom: 11 },
];

const placeKinds: Record<Place['kind'], { from: number; to: number; size: number }> = {
  city: { from: 4, to: 12, size: 15 },
  town: { from: 8, to: 14, size: 13 },
  quarter: { from: 13, to: 16, size: 12 },
};

/** Map tiles of the invented country, drawn when they are asked for. */
export function tiles({ thirdParty }: Routes) {
  thirdParty.get('/tiles/vt/:tile', ({ params }) => {
    const asked = new URLSearchParams(params.tile);
    const [x, y, z] = ['x', 'y', 'z'].map(key => Number(asked.get(key) ?? NaN));
    if (![x, y, z].every(Number.isInteger)) throw new HttpError(400);
    const tile = new Tile(x, y, z);
    return new Content('image/svg+xml', drawMap(tile, asked.get('lyrs') === 'y' ? hybridMap : roadMap));
  });
}

function drawMap(tile: Tile, style: Style) {
  const { zoom, scale } = tile;
  const lines = roadKinds.map(({ kind, metres, leastPixels, shownFrom, namedFrom }) => {
    const seen = zoom < shownFrom ? [] : streets.lines.filter(line => line.kind === kind && tile.shows(line.points));
    const named = zoom < namedFrom ? [] : seen;
    return { named, colours: style.roads[kind], path: tile.path(seen), width: Math.max(metres * scale, leastPixels) };
  });
  const area = (colour: string, shapes: Point[][]) => {
    const seen = shapes.filter(shape => tile.shows(shape)).map(points => ({ points }));
    return seen.length ? `<path fill="${colour}" d="${tile.path(seen, 'Z')}"/>` : '';
  };
  const stroke = (colour: string, width: number, path: string) =>
    path && `<path stroke="${colour}" stroke-width="${width.toFixed(1)}" d="${path}"/>`;
  const houses = zoom < 16 ? [] : streets.blocks.filter(block => tile.shows(block)).flatMap(housesIn);

  return `<svg xmlns="http://www.w3.org/2000/svg" width="256" height="256" font-family="Noto Sans,Helvetica,Arial,sans-serif">
<rect width="256" height="256" fill="${style.land}"/>
${area(style.town, streets.builtUp)}${area(style.park, streets.parks)}${area(style.house, houses)}
<g fill="none" stroke-linecap="round" stroke-linejoin="round">
${stroke(style.water, Math.max(90 * scale, 1), tile.path([{ points: streets.river }]))}
</g>${area(style.water, streets.lakes)}<g fill="none" stroke-linecap="round" stroke-linejoin="round">
${zoom < 13 ? '' : lines.map(({ colours, width, path }) => stroke(colours.edge, width + 1.6, path)).join('')}
${lines.map(({ colours, width, path }) => stroke(zoom < 13 ? colours.edge : colours.fill, width, path)).join('')}
</g><g fill="${style.label}" stroke="${style.halo}" stroke-width="3" stroke-linejoin="round" paint-order="stroke" text-anchor="middle">
${lines.flatMap(({ named }) => named.map(line => streetLabels(tile, line))).join('')}
${streets.places.map(place => placeLabel(tile, place)).join('')}
</g></svg>`;
}

/** One tile's piece of the plane, and where things are on it. */
class Tile {
  readonly zoom: number;
  /** Pixels for a metre. */
  readonly scale: number;
  private readonly left: number;
  private readonly top: number;

  constructor(x: number, y: number, zoom: number) {
    const [start, end] = [cornerOf(x, y, zoom), cornerOf(x + 1, y + 1, zoom)];
    this.zoom = zoom;
    this.scale = 256 / (end.x - start.x);
    this.left = start.x;
    this.top = start.y;
  }

  place({ x, y }: Point): Point {
    const round = (pixels: number) => Math.round(pixels * 10) / 10;
    return { x: round((x - this.left) * this.scale), y: round((this.top - y) * this.scale) };
  }

  /** Whether the points come near the tile, names along them included. */
  shows(points: Point[]) {
    const { from, to } = boxOf(points);
    const [start, end] = [this.place({ x: from.x, y: to.y }), this.place({ x: to.x, y: from.y })];
    return start.x < 330 && end.x > -74 && start.y < 330 && end.y > -74;
  }

  path(shapes: { points: Point[] }[], end = '') {
    const at = (point: Point) => {
      const { x, y } = this.place(point);
      return `${x} ${y}`;
    };
    return shapes.map(({ points }) => `M${points.map(at).join('L')}${end}`).join('');
  }
}

function cornerOf(x: number, y: number, zoom: number) {
  const tiles = 2 ** zoom;
  const lat = (Math.atan(Math.sinh(Math.PI * (1 - (2 * y) / tiles))) * 180) / Math.PI;
  return toPoint({ lat, lng: (x / tiles) * 360 - 180 });
}

const boxes = new WeakMap<Point[], { from: Point; to: Point }>();

function boxOf(points: Point[]) {
  const known = boxes.get(points);
  if (known) return known;
  const [xs, ys] = [points.map(({ x }) => x), points.map(({ y }) => y)];
  const box = { from: { x: Math.min(...xs), y: Math.min(...ys) }, to: { x: Math.max(...xs), y: Math.max(...ys) } };
  boxes.set(points, box);
  return box;
}

/** Two rows of houses, back to back. */
function housesIn([a, b, c, d]: Point[]): Point[][] {
  const at = (u: number, v: number): Point => {
    const mix = (key: 'x' | 'y') => (a[key] * (1 - u) + b[key] * u) * (1 - v) + (d[key] * (1 - u) + c[key] * u) * v;
    return { x: mix('x'), y: mix('y') };
  };
  const random = new Random(Math.round(a.x * 31 + a.y));
  return [
    { front: 0.12, back: 0.47 },
    { front: 0.88, back: 0.53 },
  ].flatMap(({ front, back }) => {
    const houses: Point[][] = [];
    for (let left = 0.12; left < 0.76;) {
      const right = Math.min(left + random.between(0.1, 0.26), 0.88);
      const depth = front + (back - front) * random.between(0.5, 0.95);
      if (random.chance(0.88)) houses.push([at(left, front), at(right, front), at(right, depth), at(left, depth)]);
      left = right + 0.025;
    }
    return houses;
  });
}

/** A name every few hundred pixels, where the line is long enough for it. */
function streetLabels(tile: Tile, { name, kind, points }: Line) {
  const placed = points.map(point => tile.place(point));
  if (distance(placed[0], placed.at(-1)!) < name.length * 8) return '';
  const every = Math.max(1, Math.round(280 / distance(placed[0], placed[1])));
  const labels: string[] = [];
  for (let i = Math.min(every >> 1, points.length - 2); i < points.length - 1; i += every) {
    const [start, end] = [placed[i], placed[i + 1]];
    const angle = (Math.atan2(end.y - start.y, end.x - start.x) * 180) / Math.PI;
    const upright = angle > 90 ? angle - 180 : angle <= -90 ? angle + 180 : angle;
    const at = `${((start.x + end.x) / 2).toFixed(1)} ${((start.y + end.y) / 2).toFixed(1)}`;
    const size = kind === 'lane' ? 10 : 11;
    labels.push(
      `<text font-size="${size}" dy="${size / 3}" transform="translate(${at}) rotate(${upright.toFixed(1)})">${name}</text>`,
    );
  }
  return labels.join('');
}

function placeLabel(tile: Tile, { name, kind, ...point }: Place) {
  const { from, to, size } = placeKinds[kind];
  const { x, y } = tile.place(point);
  if (tile.zoom < from || tile.zoom > to || Math.abs(x - 128) > 260 || Math.abs(y - 128) > 160) return '';
  return `<text x="${x}" y="${y}" font-size="${size}" font-weight="600">${name}</text>`;
}
