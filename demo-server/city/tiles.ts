import { Random } from './random.ts';
import { Content, HttpError, type Routes } from '../routes.ts';
import { distance, streets, toPoint, type DrawnLine, type Place, type Point, type RoadKind } from './streets.ts';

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

/** The map style that stands in for satellite images with labels. */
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

/** In drawing order, so that major roads end up on top of minor ones. */
const roadKinds: {
  kind: RoadKind;
  /** Road width in metres. When zoomed out, the road is still drawn at least `minPixels` wide. */
  metres: number;
  minPixels: number;
  shownFromZoom: number;
  namedFromZoom: number;
}[] = [
  { kind: 'lane', metres: 8, minPixels: 0.9, shownFromZoom: 13, namedFromZoom: 17 },
  { kind: 'side', metres: 13, minPixels: 1.2, shownFromZoom: 12, namedFromZoom: 16 },
  { kind: 'main', metres: 20, minPixels: 1.5, shownFromZoom: 10, namedFromZoom: 15 },
  { kind: 'highway', metres: 24, minPixels: 1.5, shownFromZoom: 5, namedFromZoom: 11 },
];

const tileSize = 256;

const placeStyles: Record<Place['kind'], { minZoom: number; maxZoom: number; fontSize: number }> = {
  city: { minZoom: 4, maxZoom: 12, fontSize: 15 },
  town: { minZoom: 8, maxZoom: 14, fontSize: 13 },
  quarter: { minZoom: 13, maxZoom: 16, fontSize: 12 },
};

/** Serves map tiles of the fictional country, rendered as SVG on each request. */
export function addTileRoutes({ thirdParty }: Routes) {
  thirdParty.get('/tiles/vt/:tile', ({ params }) => {
    // Tile names look like query strings, e.g. "lyrs=m&x=46972&y=29504&z=16".
    const options = new URLSearchParams(params.tile);
    const [x, y, zoom] = ['x', 'y', 'z'].map(key => Number(options.get(key) ?? NaN));
    if (![x, y, zoom].every(Number.isInteger)) throw new HttpError(400);
    const style = options.get('lyrs') === 'y' ? hybridMap : roadMap;
    return new Content('image/svg+xml', drawTile(new Tile(x, y, zoom), style));
  });
}

function drawTile(tile: Tile, style: Style) {
  const { zoom, scale } = tile;
  const riverWidth = Math.max(90 * scale, 1);
  const river = drawLine(style.water, riverWidth, tile.toSvgPath(streets.river));
  const houses = zoom < 16 ? [] : streets.blocks.filter(block => tile.isNear(block)).flatMap(planHouses);

  const roads = listVisibleRoads(tile, style);

  return `<svg xmlns="http://www.w3.org/2000/svg" width="256" height="256" font-family="Noto Sans,Helvetica,Arial,sans-serif">
<rect width="256" height="256" fill="${style.land}"/>
${drawAreas(tile, style.town, streets.builtUpAreas)}${drawAreas(tile, style.park, streets.parks)}${drawAreas(tile, style.house, houses)}
<g fill="none" stroke-linecap="round" stroke-linejoin="round">
${river}
</g>${drawAreas(tile, style.water, streets.lakes)}<g fill="none" stroke-linecap="round" stroke-linejoin="round">
${drawRoads(roads, zoom)}
</g><g fill="${style.label}" stroke="${style.halo}" stroke-width="3" stroke-linejoin="round" paint-order="stroke" text-anchor="middle">
${roads.map(({ nameLabels }) => nameLabels).join('')}
${streets.places.map(place => drawPlaceName(tile, place)).join('')}
</g></svg>`;
}

function drawAreas(tile: Tile, colour: string, areas: Point[][]) {
  const paths = areas.filter(area => tile.isNear(area)).map(area => `${tile.toSvgPath(area)}Z`);
  return paths.length ? `<path fill="${colour}" d="${paths.join('')}"/>` : '';
}

function drawRoads(roads: ReturnType<typeof listVisibleRoads>, zoom: number) {
  const hasEdges = zoom >= 13;
  // When zoomed out, roads have no separate edges, so draw the whole road in its darker edge colour. Thin, light lines
  // would be hard to see on the road map.
  if (!hasEdges) return roads.map(({ colours, width, path }) => drawLine(colours.edge, width, path)).join('');

  const edges = roads.map(({ colours, width, path }) => drawLine(colours.edge, width + 1.6, path));
  const surfaces = roads.map(({ colours, width, path }) => drawLine(colours.fill, width, path));
  return [...edges, ...surfaces].join('');
}

/** Returns the roads on or near a tile, grouped by kind. Leaves out kinds that aren't shown at this zoom level. */
function listVisibleRoads(tile: Tile, style: Style) {
  const visibleKinds = roadKinds.filter(({ shownFromZoom }) => tile.zoom >= shownFromZoom);
  return visibleKinds.map(({ kind, metres, minPixels, namedFromZoom }) => {
    const lines = streets.drawnLines.filter(line => line.kind === kind && tile.isNear(line.points));
    return {
      colours: style.roads[kind],
      width: Math.max(metres * tile.scale, minPixels),
      path: lines.map(({ points }) => tile.toSvgPath(points)).join(''),
      nameLabels: tile.zoom < namedFromZoom ? '' : lines.map(line => drawStreetNames(tile, line)).join(''),
    };
  });
}

const drawLine = (colour: string, width: number, path: string) =>
  path && `<path stroke="${colour}" stroke-width="${width.toFixed(1)}" d="${path}"/>`;

/** Converts points on the map to pixels on one tile. */
class Tile {
  readonly zoom: number;
  /** Pixels per metre. */
  readonly scale: number;
  private readonly left: number;
  private readonly top: number;

  constructor(x: number, y: number, zoom: number) {
    const topLeft = getTileCorner(x, y, zoom);
    const bottomRight = getTileCorner(x + 1, y + 1, zoom);
    this.zoom = zoom;
    this.scale = tileSize / (bottomRight.x - topLeft.x);
    this.left = topLeft.x;
    this.top = topLeft.y;
  }

  toPixels({ x, y }: Point): Point {
    const round = (pixels: number) => Math.round(pixels * 10) / 10;
    return { x: round((x - this.left) * this.scale), y: round((this.top - y) * this.scale) };
  }

  /** Whether a shape's bounding box is on the tile, or close enough for the shape's name to spill over into it. */
  isNear(points: Point[]) {
    const { min, max } = getBounds(points);
    const topLeft = this.toPixels({ x: min.x, y: max.y });
    const bottomRight = this.toPixels({ x: max.x, y: min.y });
    const maxNameOverhang = 74;
    const isNearHorizontally = topLeft.x < tileSize + maxNameOverhang && bottomRight.x > -maxNameOverhang;
    const isNearVertically = topLeft.y < tileSize + maxNameOverhang && bottomRight.y > -maxNameOverhang;
    return isNearHorizontally && isNearVertically;
  }

  /** Converts points to SVG path data, for the `d` attribute. */
  toSvgPath(points: Point[]) {
    const pixels = points.map(point => this.toPixels(point));
    return `M${pixels.map(({ x, y }) => `${x} ${y}`).join('L')}`;
  }
}

/** Returns the top left corner of a tile, using the standard tile numbering of web maps. */
function getTileCorner(x: number, y: number, zoom: number) {
  const tileCount = 2 ** zoom;
  const lat = (Math.atan(Math.sinh(Math.PI * (1 - (2 * y) / tileCount))) * 180) / Math.PI;
  return toPoint({ lat, lng: (x / tileCount) * 360 - 180 });
}

const cachedBounds = new WeakMap<Point[], { min: Point; max: Point }>();

function getBounds(points: Point[]) {
  const cached = cachedBounds.get(points);
  if (cached) return cached;
  const xs = points.map(({ x }) => x);
  const ys = points.map(({ y }) => y);
  const bounds = { min: { x: Math.min(...xs), y: Math.min(...ys) }, max: { x: Math.max(...xs), y: Math.max(...ys) } };
  cachedBounds.set(points, bounds);
  return bounds;
}

/** Lays out the houses of a block in two rows, back to back, and returns their outlines. */
function planHouses([frontLeft, frontRight, backRight, backLeft]: Point[]): Point[][] {
  /** Converts a position within the block to a point on the map. `across` and `depth` range from 0 to 1. */
  const getPointInBlock = (across: number, depth: number): Point => {
    const interpolate = (axis: 'x' | 'y') =>
      (frontLeft[axis] * (1 - across) + frontRight[axis] * across) * (1 - depth) +
      (backLeft[axis] * (1 - across) + backRight[axis] * across) * depth;
    return { x: interpolate('x'), y: interpolate('y') };
  };
  // Derive the seed from the block's position, so the block has the same houses on every tile that shows it.
  const random = new Random(Math.round(frontLeft.x * 31 + frontLeft.y));
  // Where each row of houses starts and how far back it may reach, as fractions of the block's depth.
  const rows = [
    { front: 0.12, maxBack: 0.47 },
    { front: 0.88, maxBack: 0.53 },
  ];
  const gapBetweenHouses = 0.025;
  return rows.flatMap(({ front, maxBack }) => {
    const houses: Point[][] = [];
    let left = 0.12;
    while (left < 0.76) {
      const right = Math.min(left + random.between(0.1, 0.26), 0.88);
      const back = front + (maxBack - front) * random.between(0.5, 0.95);
      const isBuilt = random.chance(0.88);
      if (isBuilt)
        houses.push([
          getPointInBlock(left, front),
          getPointInBlock(right, front),
          getPointInBlock(right, back),
          getPointInBlock(left, back),
        ]);
      left = right + gapBetweenHouses;
    }
    return houses;
  });
}

/**
 * Labels a street at regular intervals along its line. Returns an empty string if the line is too short for the name.
 */
function drawStreetNames(tile: Tile, { name, kind, points }: DrawnLine) {
  const pixels = points.map(point => tile.toPixels(point));
  const lineLength = distance(pixels[0], pixels.at(-1)!);
  const letterWidth = 8;
  if (lineLength < name.length * letterWidth) return '';

  const distanceBetweenLabels = 280;
  const roadLength = distance(pixels[0], pixels[1]);
  const roadsPerLabel = Math.max(1, Math.round(distanceBetweenLabels / roadLength));
  const fontSize = kind === 'lane' ? 10 : 11;
  const labels: string[] = [];
  const firstLabelledRoad = Math.min(Math.floor(roadsPerLabel / 2), points.length - 2);
  for (let i = firstLabelledRoad; i < points.length - 1; i += roadsPerLabel) {
    const start = pixels[i];
    const end = pixels[i + 1];
    const middle = `${((start.x + end.x) / 2).toFixed(1)} ${((start.y + end.y) / 2).toFixed(1)}`;
    const angle = toReadableAngle((Math.atan2(end.y - start.y, end.x - start.x) * 180) / Math.PI);
    labels.push(
      `<text font-size="${fontSize}" dy="${fontSize / 3}" transform="translate(${middle}) rotate(${angle.toFixed(1)})">${name}</text>`,
    );
  }
  return labels.join('');
}

/** Rotates a label by 180 degrees if it would otherwise be upside down. */
function toReadableAngle(degrees: number) {
  if (degrees > 90) return degrees - 180;
  return degrees <= -90 ? degrees + 180 : degrees;
}

function drawPlaceName(tile: Tile, { name, kind, ...point }: Place) {
  const { minZoom, maxZoom, fontSize } = placeStyles[kind];
  const { x, y } = tile.toPixels(point);
  // Names are wider than they are tall, so look further to the left and right than above and below.
  const isNearTile = Math.abs(x - tileSize / 2) <= 260 && Math.abs(y - tileSize / 2) <= 160;
  if (tile.zoom < minZoom || tile.zoom > maxZoom || !isNearTile) return '';
  return `<text x="${x}" y="${y}" font-size="${fontSize}" font-weight="600">${name}</text>`;
}
