import { Random } from './random.ts';
import { TownPlan, pointsAround, type Town } from './town-plan.ts';

/** A point on the map, in metres east (`x`) and north (`y`) of the map's centre. */
export interface Point {
  x: number;
  y: number;
}

export interface Position {
  lat: number;
  lng: number;
}

export type RoadKind = 'highway' | 'main' | 'side' | 'lane';
/** km/h */
export const usualSpeed: Record<RoadKind, number> = { lane: 22, side: 33, main: 46, highway: 74 };

export interface Crossing extends Point {
  roads: Road[];
}

/** The stretch of a street between two neighbouring crossings. Vehicles can drive along it in both directions. */
export interface Road {
  kind: RoadKind;
  name: string;
  /**
   * The quarter and the town, e.g. "Neemnagar, Suvarnapur", or just the town if the road isn't in a named quarter.
   * Empty for highways.
   */
  place: string;
  ends: [Crossing, Crossing];
}

/** A street, or a section of one, as drawn on the map. */
export interface DrawnLine {
  kind: RoadKind;
  name: string;
  points: Point[];
}

export interface Place extends Point {
  name: string;
  kind: 'city' | 'town' | 'quarter';
}

const earthRadius = 6378137;
/** The point where `x` and `y` are 0. The app's maps start here by default, so even an empty map shows some streets. */
const mapCentre: Position = { lat: 17.786351, lng: 78.09082 };
const radians = Math.PI / 180;
/** The length of one radian of longitude at the latitude of the map's centre. */
const metresPerRadian = earthRadius * Math.cos(mapCentre.lat * radians);
/**
 * Returns the y coordinate of a latitude in the Mercator projection. Map tiles use the same projection, so straight
 * streets look straight on them.
 */
export const projectLatitude = (lat: number) => Math.log(Math.tan(Math.PI / 4 + (lat * radians) / 2));

export const toPoint = ({ lat, lng }: Position): Point => ({
  x: (lng - mapCentre.lng) * radians * metresPerRadian,
  y: (projectLatitude(lat) - projectLatitude(mapCentre.lat)) * metresPerRadian,
});

export const toPosition = ({ x, y }: Point): Position => ({
  lat: (2 * Math.atan(Math.exp(y / metresPerRadian + projectLatitude(mapCentre.lat))) - Math.PI / 2) / radians,
  lng: mapCentre.lng + x / metresPerRadian / radians,
});

export const distance = (a: Point, b: Point) => Math.hypot(a.x - b.x, a.y - b.y);

/**
 * Returns a point on the straight line between two points. A `fraction` of 0 is the first point, and 1 is the second.
 */
export const pointBetween = (from: Point, to: Point, fraction: number): Point => ({
  x: from.x + (to.x - from.x) * fraction,
  y: from.y + (to.y - from.y) * fraction,
});

export const findNearest = <T extends Point>(point: Point, candidates: readonly T[]) =>
  candidates.reduce((nearest, other) => (distance(other, point) < distance(nearest, point) ? other : nearest));

const city: Town = { name: 'Suvarnapur', x: 0, y: 0, radius: 8500 };
const towns: Town[] = [
  city,
  { name: 'Kelmadi', x: 21_000, y: 9_000, radius: 2600 },
  { name: 'Bhavnara', x: -14_500, y: 19_000, radius: 2300 },
  { name: 'Mirapet', x: -24_000, y: -13_000, radius: 2000 },
  { name: 'Hosadurga', x: 12_000, y: -27_000, radius: 2400 },
  { name: 'Jalwadi', x: 62_000, y: 31_000, radius: 2800 },
  { name: 'Tarangiri', x: -78_000, y: 46_000, radius: 3000 },
  { name: 'Nandikere', x: 48_000, y: -74_000, radius: 2500 },
  { name: 'Devgaon', x: -60_000, y: -95_000, radius: 2600 },
  { name: 'Ratnagadh', x: 150_000, y: 88_000, radius: 3200 },
  { name: 'Vellamangalam', x: 205_000, y: -118_000, radius: 3400 },
];
/** The app's map starts at this town when the user adds a new zone. It's a day's drive from all the others. */
const southernTown: Town = { name: 'Kaveripuram', ...toPoint({ lat: 11.127123, lng: 78.656891 }), radius: 2600 };
const highways = [
  ['Suvarnapur', 'Kelmadi'],
  ['Suvarnapur', 'Bhavnara'],
  ['Suvarnapur', 'Mirapet'],
  ['Suvarnapur', 'Hosadurga'],
  ['Kelmadi', 'Jalwadi'],
  ['Bhavnara', 'Tarangiri'],
  ['Hosadurga', 'Nandikere'],
  ['Mirapet', 'Devgaon'],
  ['Jalwadi', 'Ratnagadh'],
  ['Nandikere', 'Vellamangalam'],
];

/** Returns points along a winding curve, which divide it into `partCount` parts. Leaves out the start and the end. */
function createCurve(start: Point, end: Point, bend: number, partCount: number) {
  const length = distance(start, end);
  return Array.from({ length: partCount - 1 }, (_, i): Point => {
    const fraction = (i + 1) / partCount;
    // How far the curve is to the left of the straight line, as a fraction of that line's length.
    const deviation =
      (bend * Math.sin(2 * Math.PI * fraction) + bend * 0.3 * Math.sin(5 * Math.PI * fraction)) / length;
    const { x, y } = pointBetween(start, end, fraction);
    return { x: x - (end.y - start.y) * deviation, y: y + (end.x - start.x) * deviation };
  });
}

/**
 * The street network of a fictional country, generated from a fixed seed so it's always the same. Vehicles drive on it,
 * map tiles show it, and addresses are based on it.
 */
class Streets {
  readonly crossings: Crossing[] = [];
  readonly roads: Road[] = [];
  readonly drawnLines: DrawnLine[] = [];
  readonly places: Place[] = [];
  readonly builtUpAreas: Point[][] = [];
  /** Includes forests. */
  readonly parks: Point[][] = [];
  readonly lakes: Point[][] = [];
  /** The corners of each block with houses. */
  readonly blocks: Point[][] = [];
  readonly river: Point[] = [];

  private readonly random = new Random(77);

  constructor() {
    const exitsByTown = new Map(towns.map(town => [town.name, this.addTown(town)]));
    for (const [i, [from, to]] of highways.entries())
      this.addHighway(`Highway ${i + 4}`, exitsByTown.get(from)!, exitsByTown.get(to)!);
    for (let i = 0; i < 150; i++) this.addForest();
    this.addHighway('Highway 14', exitsByTown.get('Devgaon')!, this.addTown(southernTown));
  }

  /** Adds a town and returns its exits: the ends of its main roads, where highways can start. */
  private addTown(town: Town): Crossing[] {
    const plan = new TownPlan(town, town === city, this.random);
    plan.roads.forEach(road => this.addRoad(road));
    this.crossings.push(...plan.crossings);
    this.drawnLines.push(...plan.drawnLines);
    this.places.push(...plan.places);
    this.builtUpAreas.push(plan.outline);
    this.parks.push(...plan.parks);
    this.lakes.push(...plan.lakes);
    this.blocks.push(...plan.blocks);
    this.river.push(...plan.river);
    const isExit = ({ roads }: Crossing) => roads.length === 1 && roads[0].kind === 'main';
    return plan.crossings.filter(isExit);
  }

  /** Connects two towns with a highway, which starts and ends at the exits facing the other town. */
  private addHighway(name: string, fromExits: Crossing[], toExits: Crossing[]) {
    const start = findNearest(toExits[0], fromExits);
    const end = findNearest(fromExits[0], toExits);
    const length = distance(start, end);
    const maxRoadLength = 350;
    const roadCount = Math.ceil(length / maxRoadLength);
    const bend = this.random.between(0.03, 0.07) * length;
    const newCrossings = createCurve(start, end, bend, roadCount).map((point): Crossing => ({ ...point, roads: [] }));
    this.crossings.push(...newCrossings);
    const crossings = [start, ...newCrossings, end];
    for (let i = 0; i < roadCount; i++)
      this.addRoad({ kind: 'highway', name, place: '', ends: [crossings[i], crossings[i + 1]] });
    // Each map tile draws whole lines, even if only a small part is visible, so split the highway into shorter ones.
    // Neighbouring lines share a point to avoid gaps.
    const roadsPerLine = 32;
    for (let i = 0; i < roadCount; i += roadsPerLine)
      this.drawnLines.push({ kind: 'highway', name, points: crossings.slice(i, i + roadsPerLine + 1) });
  }

  private addRoad(road: Road) {
    this.roads.push(road);
    road.ends.forEach(end => end.roads.push(road));
  }

  /** Adds a forest at a random location, unless that would put it in or near a town. */
  private addForest() {
    const { random } = this;
    const centre = { x: random.between(-130_000, 230_000), y: random.between(-150_000, 120_000) };
    const averageRadius = random.between(700, 4500);
    const isNearTown = towns.some(town => distance(town, centre) < town.radius + 2 * averageRadius);
    if (isNearTown) return;

    // Two sine waves give each forest its own shape.
    const phase1 = random.between(0, 6);
    const phase2 = random.between(0, 6);
    const getRadius = (angle: number) =>
      averageRadius * (1 + 0.25 * Math.sin(2 * angle + phase1) + 0.12 * Math.sin(5 * angle + phase2));
    this.parks.push(
      pointsAround(36, angle => ({
        x: centre.x + getRadius(angle) * Math.cos(angle),
        y: centre.y + getRadius(angle) * Math.sin(angle),
      })),
    );
  }
}

export const streets = new Streets();
