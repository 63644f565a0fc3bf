import Feature from 'ol/Feature';
import { boundingExtent, containsXY, type Extent } from 'ol/extent';
import Point from 'ol/geom/Point';
import VectorSource from 'ol/source/Vector';
import type { ClusterMarker } from './auth-map.service';

export interface Marker {
  /** In units of the map's projection. */
  point: number[];
  payload: ClusterMarker;
}

interface Group {
  /** The mean of its markers' points. */
  point: number[];
  members: Marker[];
  feature?: Feature<Point>;
}

/** Above this number of visible markers, their names are hidden: they would be unreadable and slow to draw. */
const maxLabelCount = 60;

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

  /** Returns the group that is nearest to a point. */
  findNearest([x, y]: number[]) {
    const squaredDistance = ({ point }: Group) => (point[0] - x) ** 2 + (point[1] - y) ** 2;
    return this.groups.reduce<Group | undefined>(
      (nearest, group) => (!nearest || squaredDistance(group) < squaredDistance(nearest) ? group : nearest),
      undefined,
    );
  }

  override isEmpty() {
    return !this.markers.length;
  }

  override getExtent() {
    return boundingExtent(this.markers.map(({ point }) => point));
  }

  /** Called by the map before it draws. `resolution` is the size of a pixel in units of the projection. */
  override loadFeatures(_extent: Extent, resolution: number) {
    if (resolution === this.resolution) return;
    this.resolution = resolution;
    this.groups = groupMarkers(this.markers, this.distance * resolution);
  }

  override getFeaturesInExtent(extent: Extent) {
    const visibleGroups = this.groups.filter(({ point: [x, y] }) => containsXY(extent, x, y));
    return visibleGroups.map(group => {
      group.feature ??= new Feature({ geometry: new Point(group.point), members: group.members });
      const hasLabel = visibleGroups.length <= maxLabelCount && this.hasRoomForLabel(group, visibleGroups);
      group.feature.set('hasLabel', hasLabel, true);
      return group.feature;
    });
  }

  /** Whether the group is a single marker whose label fits next to it without covering others. */
  private hasRoomForLabel({ point: [x, y], members }: Group, visibleGroups: Group[]) {
    if (members.length > 1) return false;
    const width = (32 + 8 * members[0].payload.plateNo.length) * this.resolution!;
    const height = 32 * this.resolution!;
    const isCovered = ({ point }: Group) => point[0] > x && point[0] < x + width && Math.abs(point[1] - y) < height;
    return !visibleGroups.some(isCovered);
  }

  private regroup() {
    this.resolution = undefined;
    this.groups = [];
    this.changed();
  }
}

/** Groups each marker with all markers in the square around it that aren't in a group yet. */
export function groupMarkers(markers: Marker[], distance: number): Group[] {
  const markersByCell = new Map<string, Marker[]>();
  // To find the markers near another one, only its cell of this grid and the cells around it need to be searched.
  const getCell = ({ point }: Marker) => point.map(value => Math.floor(value / distance));
  for (const marker of markers) {
    const cell = getCell(marker).join();
    const markersInCell = markersByCell.get(cell);
    if (markersInCell) markersInCell.push(marker);
    else markersByCell.set(cell, [marker]);
  }

  const groupedMarkers = new Set<Marker>();
  const groups: Group[] = [];
  for (const marker of markers) {
    if (groupedMarkers.has(marker)) continue;
    const [column, row] = getCell(marker);
    const [x, y] = marker.point;
    const members: Marker[] = [];
    for (const columnOffset of [-1, 0, 1]) {
      for (const rowOffset of [-1, 0, 1]) {
        for (const other of markersByCell.get(`${column + columnOffset},${row + rowOffset}`) ?? []) {
          const isNear = Math.abs(other.point[0] - x) <= distance && Math.abs(other.point[1] - y) <= distance;
          if (isNear && !groupedMarkers.has(other)) members.push(other);
        }
      }
    }
    members.forEach(member => groupedMarkers.add(member));
    const mean = (axis: number) => members.reduce((sum, { point }) => sum + point[axis], 0) / members.length;
    groups.push({ point: [mean(0), mean(1)], members });
  }
  return groups;
}
