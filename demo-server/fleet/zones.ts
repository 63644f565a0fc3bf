import type { ZoneRecord } from '../../src/app/components/vts-geofence/zone.ts';
import { openPaths } from '../../src/app/services/server/open-paths.ts';
import { toPosition, type Point } from '../city/streets.ts';
import type { Routes } from '../routes.ts';
import { startOfDay } from '../dates.ts';
import type { World, Zone } from '../world.ts';
import { listActivities } from '../world/driving.ts';

/** Circles on the map, and which vehicles belong to them. */
export function zones({ web }: Routes, world: World) {
  for (const companyId of ['acme', 'halbrookdemo']) addUsualZones(world, companyId);
  const ofCompany = (companyId: string, kind: Zone['kind']) =>
    world.zones.filter(zone => zone.companyId === companyId && zone.kind === kind);
  const byZone = (list: Zone[]) => Object.fromEntries(list.map(zone => [zone.id, recordsOf(zone)]));

  web.get('/mobile/prefer', ({ query }) => byZone(ofCompany(query.compId, 'Preferred')));
  web.get(openPaths.restrictedZones, ({ query }) => byZone(ofCompany(query.compId, 'Restricted')));
  web.get('/mobile/prefersingle', ({ query }) =>
    ofCompany(query.compId, 'Preferred')
      .filter(({ vins }) => vins.includes(query.vechicle))
      .map(zone => recordsOf(zone)[0]),
  );

  web.post<'companyID' | 'type' | 'latLng' | 'shape' | 'name'>('/zone/setshape', ({ body }) => {
    const { companyID: companyId, type, latLng, shape, name } = body;
    addZone(world, { companyId, name, kind: type as Zone['kind'], latLng, shape });
    return 'success';
  });

  web.post<'id' | 'type' | 'latLng' | 'shape' | 'name'>('/zone/updateshapezone', ({ body }) => {
    const zone = world.zones.find(({ id }) => id === Number(body.id));
    if (!zone) return 'failed';
    Object.assign(zone, { name: body.name, kind: body.type, latLng: body.latLng, shape: body.shape });
    return 'success';
  });

  web.delete('/zone/deletezone', ({ query }) => {
    const at = world.zones.findIndex(({ id }) => id === Number(query.id));
    if (at < 0) return 'failed';
    world.zones.splice(at, 1);
    return 'deleted';
  });

  web.post<{ vin: string; geoIds: (string | number)[]; operation: string }>(
    '/zone/geozone/vehicle/associate',
    ({ body: { vin, geoIds, operation } }) => {
      if (!world.vehicle(vin)) return 'failed';
      const meant = world.zones.filter(({ id }) => geoIds.map(Number).includes(id));
      for (const zone of meant) assign(zone, [vin], operation);
      return 'success';
    },
  );

  web.get('/zone/geozone/allvehicle/associate', ({ query: { companyid, operation } }) => {
    const vins = world.fleet(companyid).map(({ record }) => record.vin);
    const meant = world.zones.filter(({ companyId }) => companyId === companyid);
    if (!meant.length) return { message: 'There are no zones' };
    for (const zone of meant) assign(zone, vins, operation);
    return { message: 'success' };
  });
}

export function addZone(world: World, zone: Omit<Zone, 'id' | 'vins'>) {
  const id = 1 + Math.max(100, ...world.zones.map(other => other.id));
  const added: Zone = { id, vins: [], ...zone };
  world.zones.push(added);
  return added;
}

function assign(zone: Zone, vins: string[], operation: string) {
  const others = zone.vins.filter(vin => !vins.includes(vin));
  zone.vins = operation === 'association' ? [...others, ...vins] : others;
}

const recordsOf = ({ id, name, kind, latLng, shape, vins }: Zone): ZoneRecord[] =>
  (vins.length ? vins : ['---']).map(Vin => ({
    Status: id,
    Vin,
    id: `${id} ${Vin}`,
    Zone: name,
    Area: kind,
    Latlng: latLng,
    Shape: shape,
    Id: id,
  }));

/** Around the places where the first vehicles spend their nights and their breaks, so that they come and go. */
function addUsualZones(world: World, companyId: string) {
  const fleet = world.fleet(companyId);
  const yesterday = startOfDay(Date.now(), -1);
  const places = fleet.slice(0, 3).map(vehicle => {
    const stops = listActivities(vehicle, startOfDay(yesterday, -6), yesterday).filter(({ status }) => status === 'Stop');
    return { home: stops[0].from, customer: stops.find(({ from }) => from !== stops[0].from)?.from ?? stops[0].from };
  });
  const zones: [name: string, kind: Zone['kind'], at: Point, metres: number, vehicles: number][] = [
    ['Depot', 'Preferred', places[0].home, 500, 3],
    ['Cold store', 'Preferred', places[0].customer, 350, 1],
    ['Quarry', 'Preferred', places[1].customer, 1200, 0],
    ['Old market', 'Restricted', places[2].customer, 800, 1],
    ['Lake road', 'Restricted', places[1].home, 600, 0],
  ];
  for (const [name, kind, at, metres, vehicles] of zones) {
    const zone = addZone(world, { companyId, name, kind, latLng: circle(at, metres), shape: 'Circle' });
    zone.vins = fleet.slice(0, vehicles).map(({ record }) => record.vin);
  }
}

const circle = ({ x, y }: Point, metres: number) =>
  [toPosition({ x, y }), toPosition({ x: x + metres, y })].map(({ lat, lng }) => `${lat},${lng}`).join('|');
