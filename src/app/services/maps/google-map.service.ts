import { MarkerClusterer, SuperClusterViewportAlgorithm, type Renderer } from '@googlemaps/markerclusterer';
import type { Position } from '../phone/position';
import type { AuthMapService, ClusterMarker, MarkerInfo } from './auth-map.service';
import { formatBounds, isStraightContinuation, findPointToEast } from './geometry';
import { buildInfoContent } from './info-content';
import { drawingLayer, markerLayer } from './map-layers';

type GoogleMap = google.maps.Map;

const groupPicture = encodeURIComponent(
  '<svg xmlns="http://www.w3.org/2000/svg" width="32" height="32"><circle cx="16" cy="16" r="16" fill="#32384b"/></svg>',
);
const groupRenderer: Renderer = {
  render: ({ count, position }) =>
    new google.maps.Marker({
      position,
      icon: { url: `data:image/svg+xml,${groupPicture}`, anchor: new google.maps.Point(16, 16) },
      label: { text: String(count), color: 'white', fontSize: '12px' },
    }),
};

/** Draws on the commercial map, whose script must already be loaded. */
export class GoogleMapService implements AuthMapService {
  /** All markers on the map except clustered ones. */
  private gmarkers: google.maps.Marker[] = [];
  /** The most recently added marker, which is the one that `moveMarker` moves. */
  private marker?: google.maps.Marker;
  /** All lines on the map. The last one may be the moving marker's trail. */
  private polyLine: google.maps.Polyline[] = [];
  /** Start and end of the latest segment in the moving marker's trail, each as `[lat, lng]`. */
  private lastTrailSegment?: number[][];
  private circle?: google.maps.Circle;
  private clusterer?: MarkerClusterer;
  /** Positions of all clustered markers. */
  private locations: Position[] = [];
  private onMarkerClick: ((marker: ClusterMarker) => void) | false = false;

  loadMap(
    element: HTMLElement,
    position: Position,
    _isGroupingEnabled: boolean,
    onMarkerClick: ((marker: ClusterMarker) => void) | false,
  ) {
    this.onMarkerClick = onMarkerClick;
    return new google.maps.Map(element, { zoom: 15, center: position, streetViewControl: false });
  }

  setCenter(map: GoogleMap, position?: Position) {
    if (position) map.setCenter(position);
  }

  /** Always centres the map on the new marker, whereas the tile map makes exceptions for a few IDs. */
  addMarker(map: GoogleMap, position: Position, id: string | null, icon: string) {
    this.showMarker(map, position, id, icon);
    this.setCenter(map, position);
  }

  addMarkerWithInfoWindow(map: GoogleMap, position: Position, info: MarkerInfo | string, icon: string) {
    const sharedId = 'id';
    const marker = this.showMarker(map, position, sharedId, icon);
    let infoWindow: google.maps.InfoWindow | undefined;
    marker.addListener('click', () => {
      infoWindow ??= new google.maps.InfoWindow({ content: buildInfoContent(info) });
      infoWindow.open(map, marker);
    });
  }

  addClusteringMarkers(map: GoogleMap, position: Position | Position[], markerData: ClusterMarker | ClusterMarker[]) {
    const positions = [position].flat();
    const markers = [markerData].flat().map((data, i) => this.createLabelledMarker(positions[i], data));
    this.locations.push(...positions);
    this.marker = markers.at(-1);
    this.clusterer ??= new MarkerClusterer({
      map,
      renderer: groupRenderer,
      algorithm: new SuperClusterViewportAlgorithm({ radius: 80 }),
    });
    this.clusterer.addMarkers(markers);
  }

  clearClusteringMarkers() {
    if (!this.clusterer) return;
    this.clusterer.clearMarkers();
    this.locations = [];
    this.marker = undefined;
  }

  fitBoundsForCluster(map: GoogleMap) {
    this.fitBounds(map, this.locations);
  }

  /** Moves the most recently added marker, whatever its ID. Unlike the tile map, doesn't keep the marker in view. */
  moveMarker(
    map: GoogleMap,
    _id: string,
    longitude: number,
    latitude: number,
    icon: string,
    _content: unknown,
    trail: Position[],
  ) {
    if (!this.marker) return;
    this.marker.setPosition({ lat: latitude, lng: longitude });
    if (this.marker.getIcon() !== icon) this.marker.setIcon(icon);
    if (trail.length > 1) this.drawTrail(map, trail);
  }

  keepInSight(map: GoogleMap, position: Position) {
    if (map.getBounds()?.contains(position) === false) this.setCenter(map, position);
  }

  createLine(map: GoogleMap, path: Position[]) {
    this.lastTrailSegment = undefined;
    this.polyLine.push(
      new google.maps.Polyline({ map, path, geodesic: true, strokeColor: 'black', strokeOpacity: 1, strokeWeight: 2 }),
    );
  }

  fitBounds(map: GoogleMap, layerOrPositions: number | Position[]) {
    const positions = Array.isArray(layerOrPositions) ? layerOrPositions : this.getLayerPositions(layerOrPositions);
    if (!positions.length) return;
    const bounds = new google.maps.LatLngBounds();
    // In degrees (about 100 metres). Keeps the map from zooming in too far on a single position.
    const margin = 0.001;
    for (const { lat, lng } of positions) {
      bounds.extend({ lat: lat - margin, lng: lng - margin });
      bounds.extend({ lat: lat + margin, lng: lng + margin });
    }
    map.fitBounds(bounds);
  }

  /** Unlike on the tile map, the radius is in metres, and the map is centred on the circle. */
  createCircle(map: GoogleMap, center: Position, radius: number) {
    this.circle = new google.maps.Circle({
      map,
      center,
      radius,
      strokeColor: '#FF0000',
      strokeOpacity: 0.8,
      strokeWeight: 2,
      fillColor: '#FF0000',
      fillOpacity: 0.35,
    });
    this.setCenter(map, center);
  }

  setCircleRadius(radius: number) {
    this.circle?.setRadius(radius);
  }

  getRadius() {
    return this.circle?.getRadius();
  }

  getCircleCenter() {
    return this.circle?.getCenter()?.toJSON();
  }

  circleGeoZone() {
    const centre = this.getCircleCenter();
    return centre ? formatBounds(centre, findPointToEast(centre, this.getRadius()!)) : '';
  }

  /** Unlike the tile map, keeps circles and clustered markers. */
  clearLayers(_map: GoogleMap, layers: number[]) {
    if (layers.includes(markerLayer)) this.hideMarkers(() => true);
    if (layers.includes(drawingLayer)) {
      this.polyLine.forEach(line => line.setMap(null));
      this.polyLine = [];
      this.lastTrailSegment = undefined;
    }
  }

  removeMarkersById(_map: GoogleMap, id: string) {
    this.hideMarkers(marker => marker.getTitle() === id);
  }

  private createLabelledMarker(position: Position, markerData: ClusterMarker) {
    const { img: url, plateNo: text } = markerData;
    // The label is centred on this point. Shift it right by about half its width, so that it starts next to the icon.
    const labelOrigin = new google.maps.Point(36 + 4 * text.length, 16);
    const label = { text, fontSize: '12px', fontWeight: '600' };
    const marker = new google.maps.Marker({ position, icon: { url, labelOrigin }, label });
    marker.addListener('click', () => {
      if (this.onMarkerClick) this.onMarkerClick(markerData);
    });
    return marker;
  }

  private showMarker(map: GoogleMap, position: Position, title: string | null, icon: string) {
    this.marker = new google.maps.Marker({ map, position, title, icon });
    this.gmarkers.push(this.marker);
    return this.marker;
  }

  private hideMarkers(isHidden: (marker: google.maps.Marker) => boolean) {
    this.gmarkers.filter(isHidden).forEach(marker => marker.setMap(null));
    this.gmarkers = this.gmarkers.filter(marker => marker.getMap());
  }

  private getLayerPositions(layer: number) {
    if (layer === markerLayer) return this.gmarkers.map(marker => marker.getPosition()!.toJSON());
    const linePoints = this.polyLine.flatMap(line => line.getPath().getArray());
    return linePoints.map(point => point.toJSON());
  }

  private drawTrail(map: GoogleMap, trail: Position[]) {
    for (let i = 1; i < trail.length; i++) this.drawTrailSegment(map, trail[i - 1], trail[i]);
  }

  /**
   * Draws the next segment of a marker's trail. If the marker continues in the same direction, extends the previous
   * segment instead.
   */
  private drawTrailSegment(map: GoogleMap, from: Position, to: Position) {
    const [start, end] = [from, to].map(({ lat, lng }) => [lat, lng]);
    const [lastStart, lastEnd] = this.lastTrailSegment ?? [];
    const isConnected = lastEnd && lastEnd[0] === start[0] && lastEnd[1] === start[1];
    if (!isConnected) {
      this.createLine(map, [from, to]);
      this.lastTrailSegment = [start, end];
      return;
    }
    const trailPath = this.polyLine.at(-1)!.getPath();
    if (isStraightContinuation([lastStart, lastEnd], [start, end])) {
      trailPath.setAt(trailPath.getLength() - 1, new google.maps.LatLng(to));
      this.lastTrailSegment = [lastStart, end];
    } else {
      trailPath.push(new google.maps.LatLng(to));
      this.lastTrailSegment = [start, end];
    }
  }
}
