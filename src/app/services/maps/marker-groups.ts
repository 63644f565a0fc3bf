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
  /** Centre of the group: the mean of the points of all members. */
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

  /** Groups markers that are less than `distance` pixels apart. */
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

  findNearest([x, y]: number[]) {
    const getSquaredDistance = ({ point }: Group) => (point[0] - x) ** 2 + (point[1] - y) ** 2;
    return this.groups.reduce<Group | undefined>(
      (nearest, group) => (!nearest || getSquaredDistance(group) < getSquaredDistance(nearest) ? group : nearest),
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
  const findNearbyMarkers = createNearbySearch(markers, distance);
  const groupedMarkers = new Set<Marker>();
  const groups: Group[] = [];
  for (const marker of markers) {
    if (groupedMarkers.has(marker)) continue;
    const members = findNearbyMarkers(marker).filter(nearbyMarker => !groupedMarkers.has(nearbyMarker));
    for (const member of members) groupedMarkers.add(member);
    const getMean = (axis: number) => members.reduce((sum, { point }) => sum + point[axis], 0) / members.length;
    groups.push({ point: [getMean(0), getMean(1)], members });
  }
  return groups;
}

/**
 * Returns a function that finds all markers in the square around another one. The markers are sorted into the cells of
 * a grid first, so that only the marker's own cell and the cells around it need to be searched.
 */
function createNearbySearch(markers: Marker[], distance: number) {
  const getCell = ({ point }: Marker) => point.map(value => Math.floor(value / distance));
  const markersByCell = new Map<string, Marker[]>();
  for (const marker of markers) {
    const cell = getCell(marker).join();
    const markersInCell = markersByCell.get(cell);
    if (markersInCell) markersInCell.push(marker);
    else markersByCell.set(cell, [marker]);
  }

  return (marker: Marker) => {
    const [column, row] = getCell(marker);
    const [x, y] = marker.point;
    const isNear = ({ point }: Marker) => Math.abs(point[0] - x) <= distance && Math.abs(point[1] - y) <= distance;
    const nearbyMarkers: Marker[] = [];
    for (const cellColumn of [column - 1, column, column + 1]) {
      for (const cellRow of [row - 1, row, row + 1]) {
        for (const candidate of markersByCell.get(`${cellColumn},${cellRow}`) ?? []) {
          if (isNear(candidate)) nearbyMarkers.push(candidate);
        }
      }
    }
    return nearbyMarkers;
  };
}
