import type TileMap from 'ol/Map';
import type { Position } from '../phone/position';

/** The map that `loadMap` returns. All other methods expect it as their first argument. */
export type MapHandle = TileMap | google.maps.Map;

/** A vehicle or bus stop on a map that groups its markers. Passed to the click handler. */
export interface ClusterMarker<Data = unknown> {
  img: string;
  plateNo: string;
  status: string;
  timeStamp: string;
  lat: number;
  lng: number;
  data: Data;
}

/** Content of a marker's info window. */
export interface MarkerInfo {
  status?: string;
  vehicleStatus?: string;
  /** How long the vehicle stopped at the position. */
  duration?: string;
  speed?: number | string;
  latlng?: Position;
  latitude?: number | string;
  longitude?: number | string;
  timeStamp?: string;
}

/**
 * Common interface of the tile map and the commercial map. `MapComponent` creates one instance for each map. Markers
 * are on layer 1, lines and circles on layer 2. Differences between the two maps are described at their methods.
 */
export interface AuthMapService {
  loadMap(
    element: HTMLElement,
    position: Position,
    isGroupingEnabled: boolean,
    onMarkerClick: ((marker: ClusterMarker) => void) | false,
  ): MapHandle;
  setCenter(map: MapHandle, position: Position): void;
  /** Also centres the map on the marker. */
  addMarker(map: MapHandle, position: Position, id: string | null, icon: string): void;
  addMarkerWithInfoWindow(map: MapHandle, position: Position, content: MarkerInfo | string, icon: string): void;
  /**
   * Adds one marker, or lists of the same length. Add a whole fleet in one call, because every call regroups all
   * markers.
   */
  addClusteringMarkers(
    map: MapHandle,
    position: Position | Position[],
    markerData: ClusterMarker | ClusterMarker[],
  ): void;
  clearClusteringMarkers(map: MapHandle, layers: [1]): void;
  fitBoundsForCluster(map: MapHandle): void;
  /** Moves a marker and extends its trail. Unlike elsewhere, the longitude comes before the latitude. */
  moveMarker(
    map: MapHandle,
    id: string,
    longitude: number,
    latitude: number,
    icon: string,
    content: unknown,
    trail: Position[],
  ): void;
  /** Centres the map on a position, unless that is already visible. */
  keepInSight(map: MapHandle, position: Position): void;
  createLine(map: MapHandle, positions: Position[]): void;
  /** Shows all markers or drawings of a layer, or all of the given positions. */
  fitBounds(map: MapHandle, layerOrPositions: number | Position[]): void;
  /**
   * Draws a circle. The radius is in units of the projection on the tile map (see `toProjectedRadius`), otherwise in
   * metres.
   */
  createCircle(map: MapHandle, centre: Position, radius: number, type: string, multiple?: boolean): void;
  setCircleRadius(radius: number): void;
  /** Returns the drawn zone in the servers' format, or an empty string if there is none. */
  circleGeoZone(): string;
  clearLayers(map: MapHandle, layers: number[]): void;
  removeMarkersById(map: MapHandle, id: string): void;
}
