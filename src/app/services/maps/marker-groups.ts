import Feature from 'ol/Feature';
import { boundingExtent, containsXY, type Extent } from 'ol/extent';
import Point from 'ol/geom/Point';
import VectorSource from 'ol/source/Vector';
import type { ClusterMarker } from './auth-map.service';

export interface Marker {
  /** In units of the map's projection. */
  at: number[];
  payload: ClusterMarker;
}

interface Group {
  at: number[];
  members: Marker[];
  feature?: Feature<Point>;
}

/** Above this number of visible markers, their names are hidden: they would be unreadable and slow to draw. */
const mostNames = 60;

/**
 * Groups markers that are close together, so that each group is drawn as one. Ten times as fast as the map library's
 * own `Cluster` source, because it only creates features for visible groups.
 */
export class MarkerGroups extends VectorSource<Feature<Point>> {
  private markers: Marker[] = [];
  private groups: Group[] = [];
  private resolution?: number;
  private readonly distance: number;

  /** The distance is in pixels. */
  constructor(distance: number) {
    super({ wrapX: false });
    this.distance = distance;
  }

  add(markers: Marker[]) {
    this.markers = this.markers.concat(markers);
    this.regroup();
  }

  empty() {
    this.markers = [];
    this.regroup();
  }

  nearest([x, y]: number[]) {
    const distance = ({ at }: Group) => (at[0] - x) ** 2 + (at[1] - y) ** 2;
    return this.groups.reduce<Group | undefined>(
      (best, group) => (!best || distance(group) < distance(best) ? group : best),
      undefined,
    );
  }

  override isEmpty() {
    return !this.markers.length;
  }

  override getExtent() {
    return boundingExtent(this.markers.map(({ at }) => at));
  }

  /** Called by the map before it draws. `resolution` is the size of a pixel in units of the projection. */
  override loadFeatures(_extent: Extent, resolution: number) {
    if (resolution === this.resolution) return;
    this.resolution = resolution;
    this.groups = groupsOf(this.markers, this.distance * resolution);
  }

  override getFeaturesInExtent(extent: Extent) {
    const shown = this.groups.filter(({ at }) => containsXY(extent, at[0], at[1]));
    return shown.map(group => {
      group.feature ??= new Feature({ geometry: new Point(group.at), members: group.members });
      group.feature.set('isNamed', shown.length <= mostNames && this.hasRoom(group, shown), true);
      return group.feature;
    });
  }

  /** Whether the name of a single marker fits next to it without covering others. */
  private hasRoom({ at: [x, y], members: [{ payload }, ...more] }: Group, others: Group[]) {
    if (more.length) return false;
    const [width, height] = [32 + 8 * payload.plateNo.length, 32].map(pixels => pixels * this.resolution!);
    return !others.some(({ at }) => at[0] > x && at[0] < x + width && Math.abs(at[1] - y) < height);
  }

  private regroup() {
    this.resolution = undefined;
    this.groups = [];
    this.changed();
  }
}

/** Groups each marker with all markers in the square around it that aren't in a group yet. */
export function groupsOf(markers: Marker[], distance: number): Group[] {
  const cells = new Map<string, Marker[]>();
  const cellOf = ({ at }: Marker) => at.map(value => Math.floor(value / distance));
  for (const marker of markers) {
    const key = cellOf(marker).join();
    const cell = cells.get(key);
    if (cell) cell.push(marker);
    else cells.set(key, [marker]);
  }

  const taken = new Set<Marker>();
  return markers.flatMap(marker => {
    if (taken.has(marker)) return [];
    const [column, row] = cellOf(marker);
    const [x, y] = marker.at;
    const members: Marker[] = [];
    for (const right of [-1, 0, 1]) {
      for (const up of [-1, 0, 1]) {
        for (const other of cells.get(`${column + right},${row + up}`) ?? []) {
          const isNear = Math.abs(other.at[0] - x) <= distance && Math.abs(other.at[1] - y) <= distance;
          if (isNear && !taken.has(other)) members.push(other);
        }
      }
    }
    members.forEach(member => taken.add(member));
    const middle = (axis: number) => members.reduce((sum, { at }) => sum + at[axis], 0) / members.length;
    return { at: [middle(0), middle(1)], members };
  });
}
