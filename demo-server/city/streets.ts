import { Random } from './random.ts';

/** Metres east and north of the middle of the map. */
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

/** One stretch from crossing to crossing, open in both directions. */
export interface Road {
  kind: RoadKind;
  name: string;
  /** The quarter and town it lies in. */
  place: string;
  ends: [Crossing, Crossing];
}

/** A street, or a piece of a long one, as it is drawn. */
export interface Line {
  kind: RoadKind;
  name: string;
  points: Point[];
}

export interface Place extends Point {
  name: string;
  kind: 'city' | 'town' | 'quarter';
}

const earthRadius = 6378137;
/** Where the app's maps begin, so that one without anything on it still shows streets. */
const middle: Position = { lat: 17.786351, lng: 78.09082 };
const radians = Math.PI / 180;
const metres = earthRadius * Math.cos(middle.lat * radians);
const northing = (lat: number) => Math.log(Math.tan(Math.PI / 4 + (lat * radians) / 2));

/** The plane is that of the map tiles, so a street that is straight here is straight there. */
export const toPoint = ({ lat, lng }: Position): Point => ({
  x: (lng - middle.lng) * radians * metres,
  y: (northing(lat) - northing(middle.lat)) * metres,
});

export const toPosition = ({ x, y }: Point): Position => ({
  lat: (2 * Math.atan(Math.exp(y / metres + northing(middle.lat))) - Math.PI / 2) / radians,
  lng: middle.lng + x / metres / radians,
});

export const distance = (a: Point, b: Point) => Math.hypot(a.x - b.x, a.y - b.y);

const towns = [
  { name: 'Suvarnapur', x: 0, y: 0, radius: 8500 },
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
/** Where new zones begin, a day's drive from all others. */
const southernTown = { name: 'Kaveripuram', ...toPoint({ lat: 11.127123, lng: 78.656891 }), radius: 2600 };
/** Pairs of towns, by their place in the list. */
const highways = [
  [0, 1],
  [0, 2],
  [0, 3],
  [0, 4],
  [1, 5],
  [2, 6],
  [4, 7],
  [3, 8],
  [5, 9],
  [7, 10],
];

const words = (text: string) => text.split(' ');
const streetNames = words(
  'Banyan Jasmine Peacock Temple Station Market Fort Lake Mill Garden Museum College Lotus Sandalwood Cotton Mango ' +
    'Palm Silver Copper Orchid Tamarind Rosewood Lantern Weaver Potter Pepper Cardamom Monsoon Bamboo Marigold',
);
const quarterNames = {
  first: words('Neem Kamal Surya Chandan Mala Tulsi Champa Bela Indra Amba Rishi Sona Vasant Megh Nila'),
  last: words('nagar pura halli palya wadi ganj bagh kunj'),
};

/** Metres between neighbouring lanes; every fourth is a side street, every eighth a main road. */
const block = 180;
const kindOf = (line: number): RoadKind => (line % 8 === 0 ? 'main' : line % 4 === 0 ? 'side' : 'lane');

/**
 * The streets of an invented country, the same ones always. Vehicles drive on them, the map tiles show them, and
 * addresses are read off them.
 */
class Streets {
  readonly crossings: Crossing[] = [];
  readonly roads: Road[] = [];
  readonly lines: Line[] = [];
  readonly places: Place[] = [];
  readonly builtUp: Point[][] = [];
  readonly parks: Point[][] = [];
  readonly lakes: Point[][] = [];
  /** The built-up ones, by their four corners. */
  readonly blocks: Point[][] = [];
  river: Point[] = [];

  private readonly random = new Random(77);

  constructor() {
    const exits = towns.map(town => this.addTown(town));
    highways.forEach(([from, to], i) => this.addHighway(`Highway ${i + 4}`, exits[from], exits[to]));
    for (let i = 0; i < 150; i++) this.addForest();
    this.addHighway('Highway 14', exits[8], this.addTown(southernTown));
  }

  private addForest() {
    const { random } = this;
    const [x, y] = [random.between(-130_000, 230_000), random.between(-150_000, 120_000)];
    const size = random.between(700, 4500);
    if (towns.some(town => distance(town, { x, y }) < town.radius + 2 * size)) return;
    const [p, q] = [random.between(0, 6), random.between(0, 6)];
    const radius = (angle: number) => size * (1 + 0.25 * Math.sin(2 * angle + p) + 0.12 * Math.sin(5 * angle + q));
    this.parks.push(
      ring(36, angle => ({ x: x + radius(angle) * Math.cos(angle), y: y + radius(angle) * Math.sin(angle) })),
    );
  }

  /** Lays out a bent grid of streets, and returns the ends of its main roads. */
  private addTown(town: (typeof towns)[number]): Crossing[] {
    const { random } = this;
    const isCity = town === towns[0];
    const reach = Math.ceil((town.radius * 1.25) / block / 8) * 8;
    const [turn, p, q] = [random.between(-0.4, 0.4), random.between(0, 6), random.between(0, 6)];

    /** From the grid, in blocks from the middle of the town, to the map. */
    const at = (u: number, v: number): Point => {
      const x = u * block + 330 * Math.sin(v / 13 + p) + 130 * Math.sin(u / 7 + v / 17);
      const y = v * block + 330 * Math.sin(u / 15 + q) + 130 * Math.sin(v / 8 - u / 19);
      const [cos, sin] = [Math.cos(turn), Math.sin(turn)];
      return { x: town.x + x * cos - y * sin, y: town.y + x * sin + y * cos };
    };
    const rim = (angle: number) =>
      (town.radius / block) * (0.86 + 0.09 * Math.sin(3 * angle + p) + 0.05 * Math.sin(7 * angle + q));
    const isWithin = (u: number, v: number, share = 1) => Math.hypot(u, v) < rim(Math.atan2(v, u)) * share;
    const blob = (u: number, v: number, corners: number, radius: (angle: number) => number) =>
      ring(corners, angle => at(u + radius(angle) * Math.cos(angle), v + radius(angle) * Math.sin(angle)));
    const river = (u: number) => -11 + 4 * Math.sin(u / 11) + 1.4 * Math.sin(u / 4.6);
    const isByRiver = (u: number, v: number) => isCity && Math.abs(river(u) - v) < 0.7;

    this.places.push({ name: town.name, kind: isCity ? 'city' : 'town', x: town.x, y: town.y });
    this.builtUp.push(blob(0, 0, 72, rim));
    if (isCity) this.river = Array.from({ length: 1600 }, (_, i) => i - 800).map(u => at(u, river(u)));

    const quarters = new Map<string, string>();
    const parks = isCity ? [{ u: 8, v: 8, size: 8 }] : [];
    for (let u = -reach; u < reach; u += 8) {
      for (let v = -reach; v < reach; v += 8) {
        if (!isWithin(u + 4, v + 4)) continue;
        if (random.chance(0.35)) parks.push({ u: u + random.pick([0, 4]), v: v + random.pick([0, 4]), size: 4 });
        if (!isCity) continue;
        const { first, last } = quarterNames;
        const name = first[quarters.size % first.length] + last[(quarters.size * 3 + 1) % last.length];
        quarters.set(`${u},${v}`, name);
        this.places.push({ name, kind: 'quarter', ...at(u + 4, v + 4.5) });
      }
    }
    for (const { u, v, size } of parks) {
      const half = size / 2;
      const corners = [0, 0, half, 0, size, 0, size, half, size, size, half, size, 0, size, 0, half];
      this.parks.push(Array.from({ length: 8 }, (_, i) => at(u + corners[2 * i], v + corners[2 * i + 1])));
      if (size === 4 && random.chance(0.65)) continue;
      const shape = random.between(0, 6);
      const shore = (angle: number) => half * (0.62 + 0.14 * Math.sin(2 * angle + shape) + 0.07 * Math.sin(5 * angle));
      this.lakes.push(blob(u + half, v + half, 40, shore));
    }
    const isInPark = (u: number, v: number) =>
      parks.some(park => u > park.u && u < park.u + park.size && v > park.v && v < park.v + park.size);

    const isOpen = (kind: RoadKind, u: number, v: number) => {
      if (isInPark(u, v)) return false;
      if (kind === 'main') return isWithin(u, v, 1.04);
      return isWithin(u, v) && (kind === 'side' || !(isByRiver(u, v) || random.chance(0.1)));
    };
    const placeName = (u: number, v: number) => {
      const quarter = quarters.get(`${Math.floor(u / 8) * 8},${Math.floor(v / 8) * 8}`);
      return quarter ? `${quarter}, ${town.name}` : town.name;
    };

    const crossings = new Map<string, Crossing>();
    const crossing = (u: number, v: number) => {
      const key = `${u},${v}`;
      const found = crossings.get(key) ?? { ...at(u, v), roads: [] };
      crossings.set(key, found);
      return found;
    };
    for (const isAcross of [true, false]) {
      for (let line = -reach; line <= reach; line++) {
        const kind = kindOf(line);
        const nth = line + reach + 1;
        const named = streetNames[(nth * 7 + (isAcross ? 0 : 13)) % streetNames.length];
        const name =
          kind === 'lane'
            ? `${ordinal(nth)} ${isAcross ? 'Cross' : 'Main'}`
            : `${named} ${kind === 'main' ? 'Road' : 'Street'}`;
        const spot = (along: number): [number, number] => (isAcross ? [along, line] : [line, along]);
        let points: Crossing[] = [];
        for (let along = -reach; along < reach; along++) {
          const here = spot(along + 0.5);
          if (isOpen(kind, ...here)) {
            const ends: Road['ends'] = [crossing(...spot(along)), crossing(...spot(along + 1))];
            this.connect({ kind, name, place: placeName(...here), ends });
            if (points.at(-1) !== ends[0] || points.length > 8)
              this.lines.push({ kind, name, points: (points = [ends[0]]) });
            points.push(ends[1]);
          }
        }
      }
    }
    for (let u = -reach; u < reach; u++) {
      for (let v = -reach; v < reach; v++) {
        const [midU, midV] = [u + 0.5, v + 0.5];
        if (!isWithin(midU, midV, 0.98) || isInPark(midU, midV) || isByRiver(midU, midV)) continue;
        this.blocks.push([at(u, v), at(u + 1, v), at(u + 1, v + 1), at(u, v + 1)]);
      }
    }
    this.crossings.push(...crossings.values());
    return [...crossings.values()].filter(({ roads }) => roads.length === 1 && roads[0].kind === 'main');
  }

  /** Leaves each town by the main road that points to the other one. */
  private addHighway(name: string, from: Crossing[], to: Crossing[]) {
    const closest = (exits: Crossing[], others: Crossing[]) =>
      exits.reduce((best, exit) => (distance(exit, others[0]) < distance(best, others[0]) ? exit : best));
    const start = closest(from, to);
    const end = closest(to, from);
    const length = distance(start, end);
    const count = Math.ceil(length / 350);
    const bend = this.random.between(0.03, 0.07) * length;
    const points = Array.from({ length: count + 1 }, (_, i): Crossing => {
      const share = i / count;
      const aside = (bend * Math.sin(2 * Math.PI * share) + bend * 0.3 * Math.sin(5 * Math.PI * share)) / length;
      return {
        x: start.x + (end.x - start.x) * share - (end.y - start.y) * aside,
        y: start.y + (end.y - start.y) * share + (end.x - start.x) * aside,
        roads: [],
      };
    });
    points[0] = start;
    points[count] = end;
    this.crossings.push(...points.slice(1, -1));
    for (let i = 0; i < count; i++)
      this.connect({ kind: 'highway', name, place: '', ends: [points[i], points[i + 1]] });
    for (let i = 0; i < count; i += 32) this.lines.push({ kind: 'highway', name, points: points.slice(i, i + 33) });
  }

  private connect(road: Road) {
    this.roads.push(road);
    road.ends.forEach(end => end.roads.push(road));
  }
}

const ring = (corners: number, at: (angle: number) => Point) =>
  Array.from({ length: corners }, (_, i) => at((i / corners) * 2 * Math.PI));

function ordinal(n: number) {
  const isTeen = n % 100 > 10 && n % 100 < 14;
  return n + ((!isTeen && ['th', 'st', 'nd', 'rd'][n % 10]) || 'th');
}

export const streets = new Streets();
