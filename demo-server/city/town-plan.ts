import type { Random } from './random.ts';
import type { Crossing, Line, Place, Point, Road, RoadKind } from './streets.ts';

/** Metres between neighbouring streets. */
const blockLength = 180;
/** Blocks between neighbouring main roads. Each square between them is a quarter. */
const quarterLength = 8;

export interface Town extends Point {
  name: string;
  /** Metres */
  radius: number;
}

/**
 * Plans the streets, quarters, parks and lakes of a town. The streets form a grid, which is turned and bent a little so
 * that it looks natural. Columns and rows of this grid are counted in blocks from the centre of the town.
 */
export class TownPlan {
  readonly places: Place[] = [];
  readonly roads: Road[] = [];
  readonly lines: Line[] = [];
  readonly parks: Point[][] = [];
  readonly lakes: Point[][] = [];
  /** Blocks with houses, by their corners. */
  readonly blocks: Point[][] = [];
  /** The edge of the built-up area. */
  readonly outline: Point[];
  readonly river: Point[];

  private readonly town: Town;
  private readonly isCity: boolean;
  private readonly random: Random;
  /** The grid extends from minus this number to plus this number, in both directions. */
  private readonly gridSize: number;
  /** Radians */
  private readonly gridAngle: number;
  /** These give each town its own shape. */
  private readonly phases: [number, number];

  private readonly crossingsByPosition = new Map<string, Crossing>();
  private readonly quarterNames = new Map<string, string>();
  /** Squares of the grid, by their first column and row. */
  private readonly parkSquares: { column: number; row: number; size: number }[];

  constructor(town: Town, isCity: boolean, random: Random) {
    this.town = town;
    this.isCity = isCity;
    this.random = random;
    this.gridSize = Math.ceil((town.radius * 1.25) / blockLength / quarterLength) * quarterLength;
    this.gridAngle = random.between(-0.4, 0.4);
    this.phases = [random.between(0, 6), random.between(0, 6)];

    this.outline = this.areaAround(0, 0, 72, angle => this.radiusAt(angle));
    this.river = isCity
      ? Array.from({ length: 1600 }, (_, i) => i - 800).map(column => this.toPoint(column, riverRow(column)))
      : [];
    this.parkSquares = isCity ? [{ column: 8, row: 8, size: 8 }] : [];
    this.places.push({ name: town.name, kind: isCity ? 'city' : 'town', x: town.x, y: town.y });
    this.addQuartersAndParks();
    this.parkSquares.forEach(square => this.drawPark(square));
    for (const direction of ['row', 'column'] as const)
      for (let line = -this.gridSize; line <= this.gridSize; line++) this.addStreet(direction, line);
    this.addBlocks();
  }

  get crossings() {
    return [...this.crossingsByPosition.values()];
  }

  private toPoint(column: number, row: number): Point {
    const [phase1, phase2] = this.phases;
    const x = column * blockLength + 330 * Math.sin(row / 13 + phase1) + 130 * Math.sin(column / 7 + row / 17);
    const y = row * blockLength + 330 * Math.sin(column / 15 + phase2) + 130 * Math.sin(row / 8 - column / 19);
    const [cos, sin] = [Math.cos(this.gridAngle), Math.sin(this.gridAngle)];
    return { x: this.town.x + x * cos - y * sin, y: this.town.y + x * sin + y * cos };
  }

  /** Returns the radius of the town in one direction, in blocks. */
  private radiusAt(angle: number) {
    const [phase1, phase2] = this.phases;
    const shape = 0.86 + 0.09 * Math.sin(3 * angle + phase1) + 0.05 * Math.sin(7 * angle + phase2);
    return (this.town.radius / blockLength) * shape;
  }

  private isInTown(column: number, row: number, share = 1) {
    return Math.hypot(column, row) < this.radiusAt(Math.atan2(row, column)) * share;
  }

  private isInPark(column: number, row: number) {
    return this.parkSquares.some(
      park => column > park.column && column < park.column + park.size && row > park.row && row < park.row + park.size,
    );
  }

  private isByRiver(column: number, row: number) {
    return this.isCity && Math.abs(riverRow(column) - row) < 0.7;
  }

  /** Returns the outline of a rounded area. `radius` is in blocks, too. */
  private areaAround(column: number, row: number, corners: number, radius: (angle: number) => number) {
    return pointsAround(corners, angle =>
      this.toPoint(column + radius(angle) * Math.cos(angle), row + radius(angle) * Math.sin(angle)),
    );
  }

  private addQuartersAndParks() {
    const { random, gridSize } = this;
    for (let column = -gridSize; column < gridSize; column += quarterLength) {
      for (let row = -gridSize; row < gridSize; row += quarterLength) {
        if (!this.isInTown(column + 4, row + 4)) continue;
        if (random.chance(0.35))
          this.parkSquares.push({ column: column + random.pick([0, 4]), row: row + random.pick([0, 4]), size: 4 });
        if (!this.isCity) continue;
        const name = quarterName(this.quarterNames.size);
        this.quarterNames.set(`${column},${row}`, name);
        this.places.push({ name, kind: 'quarter', ...this.toPoint(column + 4, row + 4.5) });
      }
    }
  }

  /** Adds a park, often with a lake in it. The large park of the city always has one. */
  private drawPark({ column, row, size }: { column: number; row: number; size: number }) {
    const { random } = this;
    const half = size / 2;
    const corners = [
      [0, 0],
      [half, 0],
      [size, 0],
      [size, half],
      [size, size],
      [half, size],
      [0, size],
      [0, half],
    ];
    this.parks.push(corners.map(([right, up]) => this.toPoint(column + right, row + up)));
    const isLarge = size > 4;
    if (!isLarge && random.chance(0.65)) return;
    const phase = random.between(0, 6);
    const lakeRadius = (angle: number) =>
      half * (0.62 + 0.14 * Math.sin(2 * angle + phase) + 0.07 * Math.sin(5 * angle));
    this.lakes.push(this.areaAround(column + half, row + half, 40, lakeRadius));
  }

  /** Adds the street along one row or column of the grid. It has gaps where there is a park, for example. */
  private addStreet(direction: 'row' | 'column', line: number) {
    const kind = roadKindOf(line);
    const name = streetName(kind, direction, line + this.gridSize + 1);
    const toGrid = (position: number): [number, number] => (direction === 'row' ? [position, line] : [line, position]);
    let points: Crossing[] = [];
    for (let position = -this.gridSize; position < this.gridSize; position++) {
      const middle = toGrid(position + 0.5);
      if (!this.hasStreet(kind, ...middle)) continue;
      const [start, end] = [this.crossingAt(...toGrid(position)), this.crossingAt(...toGrid(position + 1))];
      this.roads.push({ kind, name, place: this.placeNameAt(...middle), ends: [start, end] });
      // Map tiles draw whole lines, so keep them short.
      const continuesLine = points.at(-1) === start && points.length <= 8;
      if (!continuesLine) {
        points = [start];
        this.lines.push({ kind, name, points });
      }
      points.push(end);
    }
  }

  private hasStreet(kind: RoadKind, column: number, row: number) {
    if (this.isInPark(column, row)) return false;
    // Main roads go on a little, so that highways can start there.
    if (kind === 'main') return this.isInTown(column, row, 1.04);
    if (!this.isInTown(column, row)) return false;
    // Lanes don't cross the river, and some are missing.
    return kind === 'side' || !(this.isByRiver(column, row) || this.random.chance(0.1));
  }

  private crossingAt(column: number, row: number) {
    const key = `${column},${row}`;
    const crossing = this.crossingsByPosition.get(key) ?? { ...this.toPoint(column, row), roads: [] };
    this.crossingsByPosition.set(key, crossing);
    return crossing;
  }

  private placeNameAt(column: number, row: number) {
    const [quarterColumn, quarterRow] = [column, row].map(part => Math.floor(part / quarterLength) * quarterLength);
    const quarter = this.quarterNames.get(`${quarterColumn},${quarterRow}`);
    return quarter ? `${quarter}, ${this.town.name}` : this.town.name;
  }

  private addBlocks() {
    for (let column = -this.gridSize; column < this.gridSize; column++) {
      for (let row = -this.gridSize; row < this.gridSize; row++) {
        const middle = [column + 0.5, row + 0.5] as const;
        if (!this.isInTown(...middle, 0.98) || this.isInPark(...middle) || this.isByRiver(...middle)) continue;
        this.blocks.push([
          this.toPoint(column, row),
          this.toPoint(column + 1, row),
          this.toPoint(column + 1, row + 1),
          this.toPoint(column, row + 1),
        ]);
      }
    }
  }
}

/** Returns points in all directions around something, such as the outline of a lake. */
export const pointsAround = (count: number, pointAt: (angle: number) => Point) =>
  Array.from({ length: count }, (_, i) => pointAt((i / count) * 2 * Math.PI));

/** Returns the row in which the river crosses a column. */
const riverRow = (column: number) => -11 + 4 * Math.sin(column / 11) + 1.4 * Math.sin(column / 4.6);

function roadKindOf(line: number): RoadKind {
  if (line % quarterLength === 0) return 'main';
  return line % 4 === 0 ? 'side' : 'lane';
}

const words = (text: string) => text.split(' ');
const streetNames = words(
  'Banyan Jasmine Peacock Temple Station Market Fort Lake Mill Garden Museum College Lotus Sandalwood Cotton Mango ' +
    'Palm Silver Copper Orchid Tamarind Rosewood Lantern Weaver Potter Pepper Cardamom Monsoon Bamboo Marigold',
);
const quarterNameStarts = words(
  'Neem Kamal Surya Chandan Mala Tulsi Champa Bela Indra Amba Rishi Sona Vasant Megh Nila',
);
const quarterNameEnds = words('nagar pura halli palya wadi ganj bagh kunj');

const quarterName = (index: number) =>
  quarterNameStarts[index % quarterNameStarts.length] + quarterNameEnds[(index * 3 + 1) % quarterNameEnds.length];

/** Returns a name like "Jasmine Street" or, for lanes, "12th Cross". */
function streetName(kind: RoadKind, direction: 'row' | 'column', number: number) {
  if (kind === 'lane') return `${ordinal(number)} ${direction === 'row' ? 'Cross' : 'Main'}`;
  const name = streetNames[(number * 7 + (direction === 'row' ? 0 : 13)) % streetNames.length];
  return `${name} ${kind === 'main' ? 'Road' : 'Street'}`;
}

function ordinal(number: number) {
  const isTeen = number % 100 > 10 && number % 100 < 14;
  const suffix = (!isTeen && ['th', 'st', 'nd', 'rd'][number % 10]) || 'th';
  return number + suffix;
}
