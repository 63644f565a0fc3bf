import Feature, { type FeatureLike } from 'ol/Feature';
import ImageState from 'ol/ImageState';
import TileMap from 'ol/Map';
import Overlay from 'ol/Overlay';
import View, { type FitOptions } from 'ol/View';
import { defaults as controls } from 'ol/control/defaults';
import { boundingExtent, containsCoordinate, createEmpty, extend, isEmpty, type Extent } from 'ol/extent';
import Circle from 'ol/geom/Circle';
import LineString from 'ol/geom/LineString';
import Point from 'ol/geom/Point';
import { defaults as interactions } from 'ol/interaction/defaults';
import TileLayer from 'ol/layer/Tile';
import VectorLayer from 'ol/layer/Vector';
import { fromLonLat, toLonLat } from 'ol/proj';
import VectorSource from 'ol/source/Vector';
import XYZ from 'ol/source/XYZ';
import CircleStyle from 'ol/style/Circle';
import Fill from 'ol/style/Fill';
import Icon from 'ol/style/Icon';
import { shared as imageCache } from 'ol/style/IconImageCache';
import Stroke from 'ol/style/Stroke';
import Style from 'ol/style/Style';
import Text from 'ol/style/Text';
import { BehaviorSubject, filter, fromEvent, race, take, takeUntil, tap, timer } from 'rxjs';
import { environment } from '@env/environment';
import type { Position } from '../phone/position';
import type { AuthMapService, ClusterMarker, MarkerInfo } from './auth-map.service';
import { formatBounds, isStraightContinuation } from './geometry';
import { buildInfoContent } from './info-content';
import { drawingLayer, markerLayer } from './map-layers';
import { MarkerGroups, type Marker } from './marker-groups';

const project = ({ lat, lng }: Position) => fromLonLat([lng, lat]);
const unproject = (coordinate: number[]): Position => {
  const [lng, lat] = toLonLat(coordinate);
  return { lat, lng };
};

const maxZoom = 20;

const blackLine = new Style({ stroke: new Stroke({ color: 'black', width: 3 }) });

/** A map made of raster tiles, as an alternative to the commercial map. */
export class OpenlayerMapService implements AuthMapService {
  private readonly road = this.createTileLayer(environment.map.roadTiles);
  private readonly hybrid = this.createTileLayer(environment.map.hybridTiles);
  private readonly markers = new VectorSource<Feature<Point>>();
  private readonly groups = new MarkerGroups(40);
  private readonly drawings = new VectorSource();
  private readonly popup = createPopup();

  /** Styles for single markers, keyed by image URL. */
  private readonly pictureStyles = new Map<string, Style>();
  /** Styles for grouped markers, keyed by group size. */
  private readonly groupStyles = new Map<number, Style>();
  private map?: TileMap;
  private circle?: Circle;
  private zone?: Circle;
  /** The moving marker's trail: a line up to the last corner, and a segment from there to the marker. */
  private trail?: { finishedLine: LineString; growingSegment: LineString };
  /** How often each tile or image has failed to download. Determines the delay before the next attempt. */
  private readonly failureCounts = new Map<string, number>();
  private readonly isClosed = new BehaviorSubject(false);

  loadMap(
    element: HTMLElement,
    position: Position,
    isGroupingEnabled: boolean,
    onMarkerClick: ((marker: ClusterMarker) => void) | false,
  ) {
    this.showHybrid(false);
    const map = new TileMap({
      target: element,
      layers: [
        this.road,
        this.hybrid,
        new VectorLayer({ source: this.drawings }),
        new VectorLayer({ source: this.groups, style: group => this.getGroupStyle(group), visible: isGroupingEnabled }),
        new VectorLayer({ source: this.markers }),
      ],
      overlays: [this.popup],
      view: new View({ center: project(position), zoom: 15, maxZoom }),
      controls: controls({ attribution: false, rotate: false }),
      interactions: interactions({ altShiftDragRotate: false, pinchRotate: false }),
    });
    map.on('singleclick', ({ pixel, coordinate }) => {
      const info = map.forEachFeatureAtPixel(pixel, marker => marker.get('info') as MarkerInfo, { hitTolerance: 4 });
      if (info) this.showPopup(unproject(coordinate), buildInfoContent(info));
      if (onMarkerClick) this.openMarkerOrZoomToGroup(map, coordinate, onMarkerClick);
    });
    this.map = map;
    return map;
  }

  setCenter(map: TileMap, position: Position) {
    map.getView().setCenter(project(position));
  }

  /** Adds a marker that is never grouped, and centres the map on it unless its ID is "livetrack" or "addGeoZone". */
  addMarker(map: TileMap, position: Position, id: string | null, icon: string) {
    this.markers.addFeature(this.createMarker(position, icon, { id }));
    if (id !== 'livetrack' && id !== 'addGeoZone') this.setCenter(map, position);
  }

  addMarkerWithInfoWindow(_map: TileMap, position: Position, info: MarkerInfo | string, icon: string) {
    this.markers.addFeature(this.createMarker(position, icon, { info }));
  }

  addClusteringMarkers(_map: TileMap, position: Position | Position[], markerData: ClusterMarker | ClusterMarker[]) {
    const positions = [position].flat();
    const payloads = [markerData].flat();
    this.groups.add(payloads.map((payload, i) => ({ point: project(positions[i]), payload })));
  }

  clearClusteringMarkers() {
    this.groups.empty();
  }

  fitBoundsForCluster(map: TileMap) {
    fitSources(map, [this.groups], { padding: paddingForLabels });
  }

  moveMarker(
    map: TileMap,
    id: string,
    longitude: number,
    latitude: number,
    icon: string,
    _content: unknown,
    trail: Position[],
  ) {
    const marker = this.markers.getFeatures().find(feature => feature.get('id') === id);
    if (!marker) return;
    const position = { lat: latitude, lng: longitude };
    marker.getGeometry()!.setCoordinates(project(position));
    const style = this.getPictureStyle(icon);
    if (marker.getStyle() !== style) marker.setStyle(style);
    this.keepInSight(map, position);
    this.drawTrail(trail.map(project));
  }

  keepInSight(map: TileMap, position: Position) {
    const visibleExtent = map.getView().calculateExtent(map.getSize());
    if (!containsCoordinate(visibleExtent, project(position))) this.setCenter(map, position);
  }

  createLine(_map: TileMap, positions: Position[]) {
    this.addLine(positions.map(project));
  }

  fitBounds(map: TileMap, layerOrPositions: number | Position[]) {
    if (layerOrPositions === markerLayer) fitSources(map, [this.markers, this.groups]);
    else if (layerOrPositions === drawingLayer) fitSources(map, [this.drawings]);
    else if (Array.isArray(layerOrPositions)) fitExtent(map, boundingExtent(layerOrPositions.map(project)));
  }

  /** Draws a circle. Unless `multiple` is set, it also becomes the zone that `circleGeoZone` returns. */
  createCircle(_map: TileMap, centre: Position, radius: number, type: string, multiple?: boolean) {
    this.circle = new Circle(project(centre), radius);
    if (!multiple) this.zone = this.circle;
    const colour = type === 'Preferred' ? '#1eb15d' : '#FF0000';
    const feature = new Feature(this.circle);
    feature.setStyle(
      new Style({ stroke: new Stroke({ color: colour, width: 3 }), fill: new Fill({ color: `${colour}50` }) }),
    );
    this.drawings.addFeature(feature);
  }

  setCircleRadius(radius: number) {
    this.circle?.setRadius(radius);
  }

  circleGeoZone() {
    if (!this.zone) return '';
    const [x, y] = this.zone.getCenter();
    return formatBounds(unproject([x, y]), unproject([x + this.zone.getRadius(), y]));
  }

  clearLayers(_map: TileMap, layers: number[]) {
    if (layers.includes(markerLayer)) {
      this.markers.clear(true);
      this.groups.empty();
      this.popup.setPosition(undefined);
    }
    if (layers.includes(drawingLayer)) {
      this.drawings.clear(true);
      this.circle = undefined;
      this.zone = undefined;
      this.trail = undefined;
    }
  }

  removeMarkersById(_map: TileMap, id: string) {
    this.markers.removeFeatures(this.markers.getFeatures().filter(marker => marker.get('id') === id));
  }

  /** Shows satellite images with labels, or the road map if `hybrid` is `false`. */
  showHybrid(hybrid: boolean) {
    this.road.setVisible(!hybrid);
    this.hybrid.setVisible(hybrid);
  }

  onClick(handleClick: (position: Position) => void) {
    this.map!.on('singleclick', ({ coordinate }) => handleClick(unproject(coordinate)));
  }

  centre() {
    return unproject(this.map!.getView().getCenter()!);
  }

  /** Shows the popup at the given position. There's only one, so this replaces any popup that is already open. */
  showPopup(position: Position, content: HTMLElement) {
    this.popup.getElement()!.lastElementChild!.replaceChildren(content);
    this.popup.setPosition(project(position));
  }

  close() {
    this.isClosed.next(true);
    this.map?.dispose();
  }

  private createTileLayer(url: string) {
    const source = new XYZ({ url, maxZoom, crossOrigin: 'anonymous' });
    source.on('tileloaderror', ({ tile }) => this.retryLater(tile.getKey(), () => tile.load()));
    return new TileLayer({ source });
  }

  /**
   * Retries a failed download, waiting longer after each failure, because some map servers permanently lack certain
   * tiles. If the browser comes back online in the meantime, we retry immediately.
   */
  private retryLater(file: string, download: () => void) {
    const failureCount = this.failureCounts.get(file) ?? 0;
    this.failureCounts.set(file, failureCount + 1);
    const delay = 3000 * 1.5 ** failureCount;
    const afterDelay = timer(delay);
    const whenOnline = fromEvent(window, 'online').pipe(tap(() => this.failureCounts.clear()));
    race(afterDelay, whenOnline)
      .pipe(take(1), takeUntil(this.isClosed.pipe(filter(Boolean))))
      .subscribe(download);
  }

  private createMarker(position: Position, icon: string, properties: { id?: string | null; info?: unknown }) {
    const marker = new Feature<Point>({ geometry: new Point(project(position)), ...properties });
    marker.setStyle(this.getPictureStyle(icon));
    return marker;
  }

  private getPictureStyle(src: string) {
    let style = this.pictureStyles.get(src);
    if (!style) {
      style = new Style();
      this.pictureStyles.set(src, style);
      void this.fetchPicture(src, style);
    }
    return style;
  }

  private async fetchPicture(src: string, style: Style) {
    const picture = new Icon({ src, anchor: [0.5, 1], crossOrigin: 'anonymous' });
    style.setImage(picture);
    await picture.ready();
    if (picture.getImageState() !== ImageState.ERROR) return;
    // Clear the library's image cache, because it also remembers failures and would never retry. Needed with OpenLayers
    // 10.11.
    imageCache.clear();
    this.retryLater(src, () => {
      void this.fetchPicture(src, style);
      this.markers.changed();
      this.groups.changed();
    });
  }

  /**
   * Returns the style for a group, which may consist of a single marker. Single markers get a label if there's room.
   */
  private getGroupStyle(group: FeatureLike) {
    const members = group.get('members') as Marker[];
    if (members.length > 1) return this.getCountStyle(members.length);
    const [{ payload }] = members;
    const pictureStyle = this.getPictureStyle(payload.img);
    const hasLabel = group.get('hasLabel') as boolean;
    return hasLabel ? [pictureStyle, new Style({ text: createLabel(payload) })] : pictureStyle;
  }

  /** Returns the style for a group of several markers: a circle that shows how many there are. */
  private getCountStyle(count: number) {
    let style = this.groupStyles.get(count);
    if (!style) {
      style = createCountStyle(count);
      this.groupStyles.set(count, style);
    }
    return style;
  }

  /**
   * Opens the marker nearest to a click, however far away it is. If a group is nearest, zooms in on the group instead.
   */
  private openMarkerOrZoomToGroup(map: TileMap, clickedPoint: number[], openMarker: (marker: ClusterMarker) => void) {
    const nearestGroup = this.groups.findNearest(clickedPoint);
    if (!nearestGroup) return;
    const { members } = nearestGroup;
    if (members.length === 1) {
      openMarker(members[0].payload);
      return;
    }
    const extent = boundingExtent(members.map(({ point }) => point));
    fitExtent(map, extent, { duration: 2000, maxZoom });
  }

  private drawTrail(path: number[][]) {
    for (let i = 1; i < path.length; i++) this.drawTrailSegment(path[i - 1], path[i]);
  }

  /**
   * Draws the next segment of a marker's trail. If the marker keeps going straight, we extend the previous segment
   * instead of adding a corner.
   */
  private drawTrailSegment(from: number[], to: number[]) {
    const isConnected = this.trail && isSamePoint(this.trail.growingSegment.getLastCoordinate(), from);
    if (!isConnected) {
      this.trail = { finishedLine: this.addLine([from, from]), growingSegment: this.addLine([from, to]) };
      return;
    }
    const { finishedLine, growingSegment } = this.trail!;
    const lastCorner = growingSegment.getFirstCoordinate();
    if (isStraightContinuation([lastCorner, from], [from, to])) {
      growingSegment.setCoordinates([lastCorner, to]);
    } else {
      finishedLine.appendCoordinate(from);
      growingSegment.setCoordinates([from, to]);
    }
  }

  private addLine(coordinates: number[][]) {
    const line = new LineString(coordinates);
    const feature = new Feature(line);
    feature.setStyle(blackLine);
    this.drawings.addFeature(feature);
    return line;
  }
}

function createCountStyle(count: number) {
  const dark = '#32384b';
  return new Style({
    image: new CircleStyle({ radius: 15, fill: new Fill({ color: dark }), stroke: new Stroke({ color: dark }) }),
    text: new Text({
      text: String(count),
      fill: new Fill({ color: 'white' }),
      stroke: new Stroke({ color: 'white', width: 1 }),
    }),
  });
}

const labelFill = new Fill({ color: '#1f2733' });
const labelOutline = new Stroke({ color: 'white', width: 3 });

/** Creates a marker's label: dark text with a white outline, to the right of the picture. */
const createLabel = ({ plateNo }: ClusterMarker) =>
  new Text({
    text: plateNo,
    font: '600 12px sans-serif',
    textAlign: 'left',
    offsetX: 20,
    offsetY: -16,
    fill: labelFill,
    stroke: labelOutline,
  });

const isSamePoint = ([x1, y1]: number[], [x2, y2]: number[]) => x1 === x2 && y1 === y2;

function fitSources(map: TileMap, sources: VectorSource[], options?: FitOptions) {
  const extent = createEmpty();
  for (const source of sources) if (!source.isEmpty()) extend(extent, source.getExtent()!);
  fitExtent(map, extent, options);
}

/** Padding at the top, right, bottom and left of the map, in pixels. Keeps markers clear of the map's buttons. */
const padding = [80, 40, 40, 72];
/** Like `padding`, but with more room on the right for marker labels. */
const paddingForLabels = [80, 112, 40, 72];

function fitExtent(map: TileMap, extent: Extent, options?: FitOptions) {
  // The map doesn't notice straight away when it has been resized, so update its size before fitting.
  map.updateSize();
  if (!isEmpty(extent)) map.getView().fit(extent, { padding, maxZoom: 17, ...options });
}

/** Creates an empty popup with a close button. `showPopup` adds the content. */
function createPopup() {
  const element = document.createElement('div');
  element.className = 'map-popup';
  const closeButton = document.createElement('button');
  closeButton.type = 'button';
  closeButton.ariaLabel = 'Close';
  closeButton.textContent = '×';
  element.append(closeButton, document.createElement('div'));
  const popup = new Overlay({
    element,
    positioning: 'bottom-center',
    offset: [0, -12],
    insertFirst: false,
    autoPan: { animation: { duration: 250 }, margin: 16 },
  });
  closeButton.addEventListener('click', () => popup.setPosition(undefined));
  return popup;
}
