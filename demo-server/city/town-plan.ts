import type { Random } from './random.ts';
import type { Crossing, DrawnLine, Place, Point, Road, RoadKind } from './streets.ts';

/** Approximate distance between neighbouring streets, in metres. */
const blockLength = 180;
/** Blocks between neighbouring main roads, which divide the town into square quarters. */
const quarterLength = 8;

export interface Town extends Point {
  name: string;
  /** Metres */
  radius: number;
}

/**
 * Lays out a town's streets, quarters, parks and lakes. The streets form a grid that's slightly rotated and bent to
 * look natural. Its columns and rows are counted in blocks from the town centre.
 */
export class TownPlan {
  readonly places: Place[] = [];
  readonly roads: Road[] = [];
  readonly drawnLines: DrawnLine[] = [];
  readonly parks: Point[][] = [];
  readonly lakes: Point[][] = [];
  /** The corners of each block with houses. */
  readonly blocks: Point[][] = [];
  /** The edge of the built-up area. */
  readonly outline: Point[];
  readonly river: Point[];

  private readonly town: Town;
  private readonly isCity: boolean;
  private readonly random: Random;
  /** The grid's columns and rows both run from `-gridSize` to `gridSize`. */
  private readonly gridSize: number;
  /** Radians */
  private readonly gridAngle: number;
  /** Phases of the sine waves that bend the grid and the outline. They give each town its own shape. */
  private readonly phases: [number, number];

  private readonly crossingsByPosition = new Map<string, Crossing>();
  private readonly quarterNames = new Map<string, string>();
  /** Parks, as squares on the grid. `column` and `row` are where a park starts, and `size` is its width in blocks. */
  private readonly parkSquares: { column: number; row: number; size: number }[];

  constructor(town: Town, isCity: boolean, random: Random) {
    this.town = town;
    this.isCity = isCity;
    this.random = random;
    this.gridSize = Math.ceil((town.radius * 1.25) / blockLength / quarterLength) * quarterLength;
    this.gridAngle = random.between(-0.4, 0.4);
    this.phases = [random.between(0, 6), random.between(0, 6)];

    this.outline = this.planRoundArea(0, 0, 72, angle => this.getTownRadius(angle));
    this.river = isCity ? this.planRiver() : [];
    this.parkSquares = isCity ? [{ column: 8, row: 8, size: 8 }] : [];
    this.places.push({ name: town.name, kind: isCity ? 'city' : 'town', x: town.x, y: town.y });
    this.addQuartersAndParks();
    this.parkSquares.forEach(square => this.addPark(square));
    for (const direction of ['row', 'column'] as const)
      for (let line = -this.gridSize; line <= this.gridSize; line++) this.addStreet(direction, line);
    this.addBlocks();
  }

  get crossings() {
    return [...this.crossingsByPosition.values()];
  }

  /** Converts a position in the grid to a point on the map. */
  private toPoint(column: number, row: number): Point {
    // Bend the grid with sine waves, then rotate it around the town centre.
    const [phase1, phase2] = this.phases;
    const x = column * blockLength + 330 * Math.sin(row / 13 + phase1) + 130 * Math.sin(column / 7 + row / 17);
    const y = row * blockLength + 330 * Math.sin(column / 15 + phase2) + 130 * Math.sin(row / 8 - column / 19);
    const cos = Math.cos(this.gridAngle);
    const sin = Math.sin(this.gridAngle);
    return { x: this.town.x + x * cos - y * sin, y: this.town.y + x * sin + y * cos };
  }

  /** Returns how far the town extends in the given direction, in blocks. */
  private getTownRadius(angle: number) {
    const [phase1, phase2] = this.phases;
    const fractionOfMaximum = 0.86 + 0.09 * Math.sin(3 * angle + phase1) + 0.05 * Math.sin(7 * angle + phase2);
    return (this.town.radius / blockLength) * fractionOfMaximum;
  }

  /** A `radiusFactor` above 1 includes the town's surroundings, and one below 1 leaves out its edge. */
  private isInTown(column: number, row: number, radiusFactor = 1) {
    const angle = Math.atan2(row, column);
    return Math.hypot(column, row) < this.getTownRadius(angle) * radiusFactor;
  }

  private isInPark(column: number, row: number) {
    return this.parkSquares.some(
      park => column > park.column && column < park.column + park.size && row > park.row && row < park.row + park.size,
    );
  }

  private isByRiver(column: number, row: number) {
    return this.isCity && Math.abs(getRiverRow(column) - row) < 0.7;
  }

  /** Returns the outline of a roundish area, centred on a position in the grid. The radius can vary with the angle. */
  private planRoundArea(column: number, row: number, cornerCount: number, getRadius: (angle: number) => number) {
    return pointsAround(cornerCount, angle =>
      this.toPoint(column + getRadius(angle) * Math.cos(angle), row + getRadius(angle) * Math.sin(angle)),
    );
  }

  /** Plans the river, which continues far beyond the city, into the countryside on both sides. */
  private planRiver() {
    const points: Point[] = [];
    for (let column = -800; column < 800; column++) points.push(this.toPoint(column, getRiverRow(column)));
    return points;
  }

  private addQuartersAndParks() {
    const { random, gridSize } = this;
    for (let column = -gridSize; column < gridSize; column += quarterLength) {
      for (let row = -gridSize; row < gridSize; row += quarterLength) {
        const half = quarterLength / 2;
        if (!this.isInTown(column + half, row + half)) continue;
        // If the quarter gets a park, put it in one of the corners, where it covers 25% of the area.
        if (random.chance(0.35))
          this.parkSquares.push({
            column: column + random.pick([0, half]),
            row: row + random.pick([0, half]),
            size: half,
          });

        // Only the city's quarters have names.
        if (!this.isCity) continue;
        const name = createQuarterName(this.quarterNames.size);
        this.quarterNames.set(`${column},${row}`, name);
        // Move the name up by half a block, so it sits between two horizontal streets instead of on top of one.
        this.places.push({ name, kind: 'quarter', ...this.toPoint(column + half, row + half + 0.5) });
      }
    }
  }

  /** Adds a park. Small parks only sometimes have a lake, but the city's large park always does. */
  private addPark({ column, row, size }: { column: number; row: number; size: number }) {
    const { random } = this;
    const half = size / 2;
    // Include the middle of each side, because the sides are curved.
    const outline = [
      [0, 0],
      [half, 0],
      [size, 0],
      [size, half],
      [size, size],
      [half, size],
      [0, size],
      [0, half],
    ];
    this.parks.push(outline.map(([right, up]) => this.toPoint(column + right, row + up)));

    const isLarge = size > 4;
    const hasLake = isLarge || !random.chance(0.65);
    if (!hasLake) return;
    const phase = random.between(0, 6);
    const getLakeRadius = (angle: number) =>
      half * (0.62 + 0.14 * Math.sin(2 * angle + phase) + 0.07 * Math.sin(5 * angle));
    this.lakes.push(this.planRoundArea(column + half, row + half, 40, getLakeRadius));
  }

  /** Adds the street along one row or column of the grid. Leaves gaps where there's no road, e.g. in parks. */
  private addStreet(direction: 'row' | 'column', rowOrColumn: number) {
    const kind = getRoadKind(rowOrColumn);
    const name = createStreetName(kind, direction, rowOrColumn + this.gridSize + 1);
    /** Converts a position along the street to a column and a row. */
    const toGrid = (position: number): [number, number] =>
      direction === 'row' ? [position, rowOrColumn] : [rowOrColumn, position];

    const streetRoads: Road[] = [];
    for (let position = -this.gridSize; position < this.gridSize; position++) {
      const middle = toGrid(position + 0.5);
      if (!this.shouldBuildRoad(kind, ...middle)) continue;
      const start = this.findOrAddCrossing(...toGrid(position));
      const end = this.findOrAddCrossing(...toGrid(position + 1));
      streetRoads.push({ kind, name, place: this.getPlaceName(...middle), ends: [start, end] });
    }
    this.roads.push(...streetRoads);
    this.drawnLines.push(...joinRoads(streetRoads));
  }

  /**
   * Whether to build a road between two neighbouring crossings. `column` and `row` give the point halfway between them.
   */
  private shouldBuildRoad(kind: RoadKind, column: number, row: number) {
    if (this.isInPark(column, row)) return false;
    // Main roads extend a little beyond the town, so that highways can start there.
    if (kind === 'main') return this.isInTown(column, row, 1.04);
    if (!this.isInTown(column, row)) return false;
    if (kind === 'side') return true;
    // Lanes don't cross the river. We also leave out one in ten sections at random.
    return !this.isByRiver(column, row) && !this.random.chance(0.1);
  }

  private findOrAddCrossing(column: number, row: number) {
    const key = `${column},${row}`;
    const crossing = this.crossingsByPosition.get(key) ?? { ...this.toPoint(column, row), roads: [] };
    this.crossingsByPosition.set(key, crossing);
    return crossing;
  }

  private getPlaceName(column: number, row: number) {
    const toFirstOfQuarter = (index: number) => Math.floor(index / quarterLength) * quarterLength;
    const quarter = this.quarterNames.get(`${toFirstOfQuarter(column)},${toFirstOfQuarter(row)}`);
    return quarter ? `${quarter}, ${this.town.name}` : this.town.name;
  }

  private addBlocks() {
    for (let column = -this.gridSize; column < this.gridSize; column++) {
      for (let row = -this.gridSize; row < this.gridSize; row++) {
        const middle = [column + 0.5, row + 0.5] as const;
        const hasHouses = this.isInTown(...middle, 0.98) && !this.isInPark(...middle) && !this.isByRiver(...middle);
        if (!hasHouses) continue;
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

/** Calls `createPoint` with evenly spaced angles around a full circle, in radians, and returns the points. */
export const pointsAround = (count: number, createPoint: (angle: number) => Point) =>
  Array.from({ length: count }, (_, i) => createPoint((i / count) * 2 * Math.PI));

/** Joins a street's roads into lines for the map. We keep the lines short because map tiles always draw whole lines. */
function joinRoads(roads: Road[]) {
  const maxRoadsPerLine = 8;
  const lines: DrawnLine[] = [];
  for (const { kind, name, ends } of roads) {
    const [start, end] = ends;
    const lastPoints = lines.at(-1)?.points ?? [];
    const isAfterGap = lastPoints.at(-1) !== start;
    const isLastLineFull = lastPoints.length > maxRoadsPerLine;
    if (isAfterGap || isLastLineFull) lines.push({ kind, name, points: [start, end] });
    else lastPoints.push(end);
  }
  return lines;
}

/** Returns the row where the river crosses the given column. */
const getRiverRow = (column: number) => -11 + 4 * Math.sin(column / 11) + 1.4 * Math.sin(column / 4.6);

function getRoadKind(rowOrColumn: number): RoadKind {
  if (rowOrColumn % quarterLength === 0) return 'main';
  return rowOrColumn % 4 === 0 ? 'side' : 'lane';
}

const splitWords = (text: string) => text.split(' ');
const streetNames = splitWords(
  'Banyan Jasmine Peacock Temple Station Market Fort Lake Mill Garden Museum College Lotus Sandalwood Cotton Mango ' +
    'Palm Silver Copper Orchid Tamarind Rosewood Lantern Weaver Potter Pepper Cardamom Monsoon Bamboo Marigold',
);
const quarterNameStarts = splitWords(
  'Neem Kamal Surya Chandan Mala Tulsi Champa Bela Indra Amba Rishi Sona Vasant Megh Nila',
);
const quarterNameEnds = splitWords('nagar pura halli palya wadi ganj bagh kunj');

/** Returns a name like "Neempura". The factor of 3 keeps the endings from appearing in list order. */
const createQuarterName = (index: number) =>
  quarterNameStarts[index % quarterNameStarts.length] + quarterNameEnds[(index * 3 + 1) % quarterNameEnds.length];

/** Returns a name like "Jasmine Street" or, for lanes, "12th Cross". */
function createStreetName(kind: RoadKind, direction: 'row' | 'column', number: number) {
  if (kind === 'lane') return `${formatOrdinal(number)} ${direction === 'row' ? 'Cross' : 'Main'}`;
  // This numbering gives neighbouring and crossing streets different names.
  const nameIndex = number * 7 + (direction === 'row' ? 0 : 13);
  const name = streetNames[nameIndex % streetNames.length];
  return `${name} ${kind === 'main' ? 'Road' : 'Street'}`;
}

/** Returns "1st", "2nd" and so on. */
function formatOrdinal(number: number) {
  const endsIn11To13 = number % 100 > 10 && number % 100 < 14;
  if (endsIn11To13) return `${number}th`;
  const suffixes = ['th', 'st', 'nd', 'rd'];
  return number + (suffixes[number % 10] ?? 'th');
}
