import type TileMap from 'ol/Map';
import type { Position } from '../phone/position';

/** What `loadMap` returns and every other operation takes. */
export type MapHandle = TileMap | google.maps.Map;

/** A vehicle or bus stop on a map that groups its markers; handed back when it is clicked. */
export interface ClusterMarker<Data = unknown> {
  img: string;
  plateNo: string;
  status: string;
  timeStamp: string;
  lat: number;
  lng: number;
  data: Data;
}

/** What the info window of a marker tells. */
export interface MarkerInfo {
  status?: string;
  vehicleStatus?: string;
  /** How long the vehicle stood there. */
  duration?: string;
  speed?: number | string;
  latlng?: Position;
  latitude?: number | string;
  longitude?: number | string;
  timeStamp?: string;
}

/**
 * The one face of both map kinds. An instance serves one map; `MapComponent` makes it and hands it over. Markers are
 * on layer 1, lines and circles on layer 2. The kinds differ in places, which is told at their methods.
 */
export interface AuthMapService {
  loadMap(
    element: HTMLElement,
    position: Position,
    cluster: boolean,
    clickEvent: ((marker: ClusterMarker) => void) | false,
  ): MapHandle;
  setCenter(map: MapHandle, position: Position): void;
  /** Also centres the map on the marker. */
  addMarker(map: MapHandle, position: Position, id: string | null, icon: string): void;
  addMarkerWithInfoWindow(map: MapHandle, position: Position, content: MarkerInfo | string, icon: string): void;
  /** One marker, or lists of the same length. Hand over a whole fleet at once: every call groups all markers anew. */
  addClusteringMarkers(map: MapHandle, position: Position | Position[], marker: ClusterMarker | ClusterMarker[]): void;
  clearClusteringMarkers(map: MapHandle, layers: [1]): void;
  fitBoundsForCluster(map: MapHandle): void;
  /** Longitude first. The trail joins the one drawn before. */
  moveMarker(
    map: MapHandle,
    id: string,
    longitude: number,
    latitude: number,
    icon: string,
    content: unknown,
    trail: Position[],
  ): void;
  /** Moves the view to a place that it does not hold. */
  keepInSight(map: MapHandle, position: Position): void;
  createLine(map: MapHandle, positions: Position[]): void;
  fitBounds(map: MapHandle, shown: number | Position[]): void;
  /** The radius is in units of the projection on the tile map (see `projectedRadius`), else in metres. */
  createCircle(map: MapHandle, centre: Position, radius: number, type: string, multiple?: boolean): void;
  setCircleRadius(radius: number): void;
  /** The zone as the servers store it, or an empty text when none is drawn. */
  circleGeoZone(): string;
  clearLayers(map: MapHandle, layers: number[]): void;
  removeMarkersById(map: MapHandle, id: string): void;
}
