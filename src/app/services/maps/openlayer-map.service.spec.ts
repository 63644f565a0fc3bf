import type TileMap from 'ol/Map';
import TileState from 'ol/TileState';
import type LineString from 'ol/geom/LineString';
import type TileLayer from 'ol/layer/Tile';
import type VectorLayer from 'ol/layer/Vector';
import { toLonLat } from 'ol/proj';
import type XYZ from 'ol/source/XYZ';
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import type { Position } from '../phone/position';
import { toProjectedRadius, parseBounds } from './geometry';
import { OpenlayerMapService } from './openlayer-map.service';

const startPosition = { lat: 11.127123, lng: 78.656891 };
const getPositionToEast = (degrees: number) => ({ lat: startPosition.lat, lng: startPosition.lng + degrees });

class ResizeObserver {
  observe = () => undefined;
  unobserve = () => undefined;
  disconnect = () => undefined;
}
vi.stubGlobal('ResizeObserver', ResizeObserver);

let mapService: OpenlayerMapService;
let map: TileMap;

beforeEach(() => {
  mapService = new OpenlayerMapService();
  map = mapService.loadMap(document.createElement('div'), startPosition, false, false);
  map.setSize([800, 600]);
});
afterEach(() => {
  mapService.close();
  vi.useRealTimers();
});

describe('a zone', () => {
  it('consists of its centre and a point due east of it, with the radius in units of the projection', () => {
    mapService.createCircle(map, startPosition, 500, 'Preferred');
    const [, edge] = mapService.circleGeoZone().split('|');
    expect(edge.split(',').map(Number)).toEqual([expect.closeTo(startPosition.lat, 12), 78.66138257642059]);
    expect(parseBounds(mapService.circleGeoZone())?.radius).toBe(491);

    mapService.setCircleRadius(1000);
    expect(parseBounds(mapService.circleGeoZone())?.radius).toBe(981);
  });

  it.each([0, 11, -33, 60])('has the same radius in metres at latitude %d', lat => {
    mapService.createCircle(map, { lat, lng: 10 }, toProjectedRadius(lat, 500), 'Restricted');
    expect(parseBounds(mapService.circleGeoZone())?.radius).toBe(500);
  });

  it('is only returned for a single circle, and is removed with its layer', () => {
    mapService.createCircle(map, startPosition, 500, '', true);
    expect(mapService.circleGeoZone()).toBe('');
    mapService.createCircle(map, startPosition, 500, '');
    mapService.clearLayers(map, [1]);
    expect(mapService.circleGeoZone()).not.toBe('');
    mapService.clearLayers(map, [2]);
    expect(mapService.circleGeoZone()).toBe('');
  });
});

it('the trail of a marker is one line, until the marker jumps', () => {
  const drawings = (map.getAllLayers()[2] as VectorLayer).getSource()!;
  const countPoints = () =>
    drawings.getFeatures().map(line => (line.getGeometry() as LineString).getCoordinates().length);
  const corner = { lat: startPosition.lat + 1, lng: startPosition.lng };
  mapService.addMarker(map, startPosition, 'livetrack', 'bus.svg');
  const move = (...trail: Position[]) =>
    mapService.moveMarker(map, 'livetrack', trail.at(-1)!.lng, trail.at(-1)!.lat, 'bus.svg', '', trail);
  move(startPosition, getPositionToEast(1));
  move(getPositionToEast(1), getPositionToEast(2), corner);
  move(corner, startPosition);
  expect(countPoints()).toEqual([4, 2]);
  move(getPositionToEast(1), getPositionToEast(2));
  expect(countPoints()).toEqual([4, 2, 2, 2]);
});

describe('the visible part of the map', () => {
  const getCentreLng = () => toLonLat(map.getView().getCenter()!)[0];
  const moveMarker = (degrees: number, id = 'livetrack') =>
    mapService.moveMarker(map, id, startPosition.lng + degrees, startPosition.lat, 'bus.svg', '', []);

  it('is centred on new markers, except those that move or are being placed', () => {
    mapService.addMarker(map, getPositionToEast(1), 'livetrack', 'bus.svg');
    mapService.addMarker(map, getPositionToEast(1), 'addGeoZone', 'pin.svg');
    expect(getCentreLng()).toBeCloseTo(startPosition.lng);
    mapService.addMarker(map, getPositionToEast(1), null, 'pin.svg');
    expect(getCentreLng()).toBeCloseTo(startPosition.lng + 1);
  });

  it('follows a marker that moves out of it', () => {
    mapService.addMarker(map, startPosition, 'livetrack', 'bus.svg');
    moveMarker(0.001);
    expect(getCentreLng()).toBeCloseTo(startPosition.lng, 6);
    moveMarker(1, 'another');
    expect(getCentreLng()).toBeCloseTo(startPosition.lng, 6);
    moveMarker(1);
    expect(getCentreLng()).toBeCloseTo(startPosition.lng + 1, 6);
  });

  it('is not too small for a single marker, and stays the same without markers', () => {
    mapService.fitBounds(map, 1);
    expect(map.getView().getZoom()).toBe(15);
    mapService.addMarker(map, startPosition, 'livetrack', 'bus.svg');
    mapService.fitBounds(map, 1);
    expect(map.getView().getZoom()).toBe(17);
  });
});

it('missing map tiles are retried with growing delays until the map closes', () => {
  vi.useFakeTimers();
  const tileSource = (map.getAllLayers()[0] as TileLayer<XYZ>).getSource()!;
  tileSource.setUrl('/{z}/{x}/{y}');
  const requestTimes: number[] = [];
  tileSource.setTileLoadFunction(tile => {
    requestTimes.push(Date.now());
    tile.setState(TileState.ERROR);
  });
  const loadTile = (x: number) => tileSource.getTile(1, x, 0, 1, tileSource.getProjection()!).load();
  loadTile(0);
  vi.advanceTimersByTime(3_600_000);
  const delays = requestTimes.slice(1).map((time, i) => time - requestTimes[i]);
  expect(delays.length).toBeGreaterThan(5);
  expect(delays.length).toBeLessThan(20);
  expect(delays.slice(1).every((delay, i) => delay > delays[i])).toBe(true);

  // As soon as the browser is back online, the tile is requested again.
  dispatchEvent(new Event('online'));
  vi.advanceTimersByTime(delays[0]);
  expect(requestTimes.slice(-2)).toEqual([Date.now() - delays[0], Date.now()]);

  mapService.close();
  loadTile(1);
  expect(vi.getTimerCount()).toBe(0);
});
