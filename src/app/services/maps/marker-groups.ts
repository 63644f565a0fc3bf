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
  /** The centre of the group, which is the mean of its members' positions. */
  point: number[];
  members: Marker[];
  feature?: Feature<Point>;
}

/**
 * If more markers than this are visible, we hide all labels, because they'd be unreadable and slow to draw. A group
 * counts as one marker.
 */
const maxLabelCount = 60;

/**
 * Groups nearby markers, so that each group can be drawn as a single marker. This is ten times as fast as the map
 * library's own `Cluster` source, because we only create features for visible groups.
 */
export class MarkerGroups extends VectorSource<Feature<Point>> {
  private markers: Marker[] = [];
  private groups: Group[] = [];
  private resolution?: number;
  private readonly distance: number;

  /** `distance` is how far a marker may be from the first one in its group, horizontally and vertically, in pixels. */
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

  /**
   * The map calls this before it draws. Regroups the markers if they have changed or the map has been zoomed.
   * `resolution` is the size of a pixel in units of the map's projection.
   */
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

  /** Whether the group is a single marker whose label wouldn't cover any other markers. */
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

/**
 * Starts a new group at each marker that isn't in one yet, and adds all ungrouped markers in the square around it. The
 * square extends by `distance` in each direction.
 */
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
 * Returns a function that finds all markers in the square around a given marker, including the marker itself. We sort
 * the markers into a grid first, so that we only have to search the marker's own cell and its neighbours.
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
