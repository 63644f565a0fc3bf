import type TileMap from 'ol/Map';
import TileState from 'ol/TileState';
import type LineString from 'ol/geom/LineString';
import type TileLayer from 'ol/layer/Tile';
import type VectorLayer from 'ol/layer/Vector';
import { toLonLat } from 'ol/proj';
import type XYZ from 'ol/source/XYZ';
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import type { Position } from '../phone/position';
import { projectedRadius, parseBounds } from './geometry';
import { OpenlayerMapService } from './openlayer-map.service';

const town = { lat: 11.127123, lng: 78.656891 };
const east = (degrees: number) => ({ lat: town.lat, lng: town.lng + degrees });

class ResizeObserver {
  observe = () => undefined;
  unobserve = () => undefined;
  disconnect = () => undefined;
}
vi.stubGlobal('ResizeObserver', ResizeObserver);

let maps: OpenlayerMapService;
let map: TileMap;

beforeEach(() => {
  maps = new OpenlayerMapService();
  map = maps.loadMap(document.createElement('div'), town, false, false);
  map.setSize([800, 600]);
});
afterEach(() => {
  maps.close();
  vi.useRealTimers();
});

describe('zones', () => {
  it('has a rim so many units of the projection due east of the centre', () => {
    maps.createCircle(map, town, 500, 'Preferred');
    const [, rim] = maps.circleGeoZone().split('|');
    expect(rim.split(',').map(Number)).toEqual([expect.closeTo(town.lat, 12), 78.66138257642059]);
    expect(parseBounds(maps.circleGeoZone())?.radius).toBe(491);

    maps.setCircleRadius(1000);
    expect(parseBounds(maps.circleGeoZone())?.radius).toBe(981);
  });

  it.each([0, 11, -33, 60])('keeps its metres on the ground at latitude %d', lat => {
    maps.createCircle(map, { lat, lng: 10 }, projectedRadius(lat, 500), 'Restricted');
    expect(parseBounds(maps.circleGeoZone())?.radius).toBe(500);
  });

  it('is not one of several circles, and goes with its layer', () => {
    maps.createCircle(map, town, 500, '', true);
    expect(maps.circleGeoZone()).toBe('');
    maps.createCircle(map, town, 500, '');
    maps.clearLayers(map, [1]);
    expect(maps.circleGeoZone()).not.toBe('');
    maps.clearLayers(map, [2]);
    expect(maps.circleGeoZone()).toBe('');
  });
});

it('the trail of a marker is one line, and a jump starts another', () => {
  const drawings = (map.getAllLayers()[2] as VectorLayer).getSource()!;
  const lines = () => drawings.getFeatures().map(line => (line.getGeometry() as LineString).getCoordinates().length);
  const corner = { lat: town.lat + 1, lng: town.lng };
  maps.addMarker(map, town, 'livetrack', 'bus.svg');
  const move = (...trail: Position[]) =>
    maps.moveMarker(map, 'livetrack', trail.at(-1)!.lng, trail.at(-1)!.lat, 'bus.svg', '', trail);
  move(town, east(1));
  move(east(1), east(2), corner);
  move(corner, town);
  expect(lines()).toEqual([4, 2]);
  move(east(1), east(2));
  expect(lines()).toEqual([4, 2, 2, 2]);
});

describe('the view', () => {
  const centre = () => toLonLat(map.getView().getCenter()!)[0];
  const move = (degrees: number, id = 'livetrack') =>
    maps.moveMarker(map, id, town.lng + degrees, town.lat, 'bus.svg', '', []);

  it('follows new markers, except those that move or are being placed', () => {
    maps.addMarker(map, east(1), 'livetrack', 'bus.svg');
    maps.addMarker(map, east(1), 'addGeoZone', 'pin.svg');
    expect(centre()).toBeCloseTo(town.lng);
    maps.addMarker(map, east(1), null, 'pin.svg');
    expect(centre()).toBeCloseTo(town.lng + 1);
  });

  it('follows a moving marker that leaves it', () => {
    maps.addMarker(map, town, 'livetrack', 'bus.svg');
    move(0.001);
    expect(centre()).toBeCloseTo(town.lng, 6);
    move(1, 'another');
    expect(centre()).toBeCloseTo(town.lng, 6);
    move(1);
    expect(centre()).toBeCloseTo(town.lng + 1, 6);
  });

  it('keeps a usable zoom around one marker, and stays where there is none', () => {
    maps.fitBounds(map, 1);
    expect(map.getView().getZoom()).toBe(15);
    maps.addMarker(map, town, 'livetrack', 'bus.svg');
    maps.fitBounds(map, 1);
    expect(map.getView().getZoom()).toBe(17);
  });
});

it('missing map tiles are retried with growing delays until the map closes', () => {
  vi.useFakeTimers();
  const squares = (map.getAllLayers()[0] as TileLayer<XYZ>).getSource()!;
  squares.setUrl('/{z}/{x}/{y}');
  const asked: number[] = [];
  squares.setTileLoadFunction(square => {
    asked.push(Date.now());
    square.setState(TileState.ERROR);
  });
  const ask = (x: number) => squares.getTile(1, x, 0, 1, squares.getProjection()!).load();
  ask(0);
  vi.advanceTimersByTime(3_600_000);
  const pauses = asked.slice(1).map((time, i) => time - asked[i]);
  expect(pauses.length).toBeGreaterThan(5);
  expect(pauses.length).toBeLessThan(20);
  expect(pauses.slice(1).every((pause, i) => pause > pauses[i])).toBe(true);

  // When the browser is online again, the tile is requested immediately.
  dispatchEvent(new Event('online'));
  vi.advanceTimersByTime(pauses[0]);
  expect(asked.slice(-2)).toEqual([Date.now() - pauses[0], Date.now()]);

  maps.close();
  ask(1);
  expect(vi.getTimerCount()).toBe(0);
});
