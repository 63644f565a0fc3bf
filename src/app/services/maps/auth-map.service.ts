import type TileMap from 'ol/Map';
import type { Position } from '../phone/position';

/** The map that `loadMap` returns. Most other methods of `AuthMapService` take it as their first argument. */
export type MapHandle = TileMap | google.maps.Map;

/** A vehicle or bus stop on a map with marker clustering. Also passed to the click handler. */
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
  /** How long the vehicle stood still at this position. Shown instead of the speed. */
  duration?: string;
  speed?: number | string;
  latlng?: Position;
  latitude?: number | string;
  longitude?: number | string;
  timeStamp?: string;
}

/**
 * Common interface for the tile map and the commercial map. Every `MapComponent` creates its own instance. Layer 1
 * holds the markers, layer 2 the lines and circles. The comments on the methods describe the main differences between
 * the two maps.
 */
export interface AuthMapService {
  loadMap(
    element: HTMLElement,
    position: Position,
    isGroupingEnabled: boolean,
    onMarkerClick: ((marker: ClusterMarker) => void) | false,
  ): MapHandle;
  setCenter(map: MapHandle, position: Position): void;
  /** Also centres the map on the marker, except for a few IDs on the tile map. */
  addMarker(map: MapHandle, position: Position, id: string | null, icon: string): void;
  addMarkerWithInfoWindow(map: MapHandle, position: Position, content: MarkerInfo | string, icon: string): void;
  /**
   * Adds a single marker, or several if you pass two lists of the same length. Add a whole fleet in one call, because
   * each call regroups all markers.
   */
  addClusteringMarkers(
    map: MapHandle,
    position: Position | Position[],
    markerData: ClusterMarker | ClusterMarker[],
  ): void;
  clearClusteringMarkers(map: MapHandle, layers: [1]): void;
  fitBoundsForCluster(map: MapHandle): void;
  /** Moves a marker and extends its trail. Unlike in the other methods, the longitude comes before the latitude. */
  moveMarker(
    map: MapHandle,
    id: string,
    longitude: number,
    latitude: number,
    icon: string,
    content: unknown,
    trail: Position[],
  ): void;
  /** Centres the map on a position if it isn't already visible. */
  keepInSight(map: MapHandle, position: Position): void;
  createLine(map: MapHandle, positions: Position[]): void;
  /**
   * Zooms the map to fit a layer's contents or the given positions. The commercial map leaves out circles and clustered
   * markers.
   */
  fitBounds(map: MapHandle, layerOrPositions: number | Position[]): void;
  /**
   * Draws a circle. The tile map expects the radius in projection units (see `toProjectedRadius`), the commercial map
   * in metres.
   */
  createCircle(map: MapHandle, centre: Position, radius: number, type: string, multiple?: boolean): void;
  setCircleRadius(radius: number): void;
  /** Returns the drawn zone in the servers' format, or an empty string if there is none. */
  circleGeoZone(): string;
  clearLayers(map: MapHandle, layers: number[]): void;
  removeMarkersById(map: MapHandle, id: string): void;
}
