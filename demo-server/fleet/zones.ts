import type { ZoneRecord } from '../../src/app/components/vts-geofence/zone.ts';
import { serverPaths } from '../../src/app/services/server/server-paths.ts';
import { toPosition, type Point } from '../city/streets.ts';
import type { Routes } from '../routes.ts';
import { startOfDay } from '../dates.ts';
import type { World, Zone } from '../world.ts';
import { listActivities } from '../world/driving.ts';

/** Endpoints for managing zones on the map and assigning vehicles to them. */
export function addZoneRoutes({ web }: Routes, world: World) {
  for (const companyId of ['acme', 'halbrookdemo']) addInitialZones(world, companyId);

  const findZones = (companyId: string, kind: Zone['kind']) =>
    world.zones.filter(zone => zone.companyId === companyId && zone.kind === kind);
  const buildRecordsById = (zones: Zone[]) => Object.fromEntries(zones.map(zone => [zone.id, buildZoneRecords(zone)]));

  web.get('/mobile/prefer', ({ query }) => buildRecordsById(findZones(query.compId, 'Preferred')));
  web.get(serverPaths.restrictedZones, ({ query }) => buildRecordsById(findZones(query.compId, 'Restricted')));
  web.get('/mobile/prefersingle', ({ query }) =>
    findZones(query.compId, 'Preferred')
      .filter(({ vins }) => vins.includes(query.vechicle))
      .map(zone => buildZoneRecords(zone)[0]),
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
    const index = world.zones.findIndex(({ id }) => id === Number(query.id));
    if (index < 0) return 'failed';
    world.zones.splice(index, 1);
    return 'deleted';
  });

  web.post<{ vin: string; geoIds: (string | number)[]; operation: string }>(
    '/zone/geozone/vehicle/associate',
    ({ body: { vin, geoIds, operation } }) => {
      if (!world.vehicle(vin)) return 'failed';
      const selectedZones = world.zones.filter(({ id }) => geoIds.map(Number).includes(id));
      for (const zone of selectedZones) changeAssignments(zone, [vin], operation);
      return 'success';
    },
  );

  web.get('/zone/geozone/allvehicle/associate', ({ query: { companyid, operation } }) => {
    const companyZones = world.zones.filter(({ companyId }) => companyId === companyid);
    if (!companyZones.length) return { message: 'There are no zones' };
    const vins = world.fleet(companyid).map(({ record }) => record.vin);
    for (const zone of companyZones) changeAssignments(zone, vins, operation);
    return { message: 'success' };
  });
}

export function addZone(world: World, details: Omit<Zone, 'id' | 'vins'>) {
  const highestId = Math.max(100, ...world.zones.map(({ id }) => id));
  const zone: Zone = { id: highestId + 1, vins: [], ...details };
  world.zones.push(zone);
  return zone;
}

/** Assigns the vehicles to the zone if `operation` is "association". Any other operation removes them from it. */
function changeAssignments(zone: Zone, vins: string[], operation: string) {
  const otherVins = zone.vins.filter(vin => !vins.includes(vin));
  zone.vins = operation === 'association' ? [...otherVins, ...vins] : otherVins;
}

/** Sent instead of a VIN if a zone has no vehicles. */
const missingVin = '---';

/** Builds one record for each vehicle assigned to the zone, or a single record with `missingVin` if there are none. */
const buildZoneRecords = ({ id, name, kind, latLng, shape, vins }: Zone): ZoneRecord[] =>
  (vins.length ? vins : [missingVin]).map(vin => ({
    Status: id,
    Vin: vin,
    id: `${id} ${vin}`,
    Zone: name,
    Area: kind,
    Latlng: latLng,
    Shape: shape,
    Id: id,
  }));

/**
 * Adds zones around places where some of the vehicles park overnight or stop during the day, so that there are vehicles
 * entering and leaving them.
 */
function addInitialZones(world: World, companyId: string) {
  const fleet = world.fleet(companyId);
  const yesterday = startOfDay(Date.now(), -1);
  const stopPlaces = fleet.slice(0, 3).map(vehicle => {
    const lastDays = listActivities(vehicle, startOfDay(yesterday, -6), yesterday);
    const stops = lastDays.filter(({ status }) => status === 'Stop');
    // The activities start at midnight, so the first stop is where the vehicle is parked overnight.
    const home = stops[0].from;
    const customer = stops.find(({ from }) => from !== home)?.from ?? home;
    return { home, customer };
  });
  const zones: { name: string; kind: Zone['kind']; centre: Point; radius: number; vehicleCount: number }[] = [
    { name: 'Depot', kind: 'Preferred', centre: stopPlaces[0].home, radius: 500, vehicleCount: 3 },
    { name: 'Cold store', kind: 'Preferred', centre: stopPlaces[0].customer, radius: 350, vehicleCount: 1 },
    { name: 'Quarry', kind: 'Preferred', centre: stopPlaces[1].customer, radius: 1200, vehicleCount: 0 },
    { name: 'Old market', kind: 'Restricted', centre: stopPlaces[2].customer, radius: 800, vehicleCount: 1 },
    { name: 'Lake road', kind: 'Restricted', centre: stopPlaces[1].home, radius: 600, vehicleCount: 0 },
  ];
  for (const { name, kind, centre, radius, vehicleCount } of zones) {
    const zone = addZone(world, { companyId, name, kind, latLng: formatCircle(centre, radius), shape: 'Circle' });
    zone.vins = fleet.slice(0, vehicleCount).map(({ record }) => record.vin);
  }
}

/** Formats a circle as "latitude,longitude|latitude,longitude": its centre and a point on its edge. */
function formatCircle(centre: Point, radius: number) {
  const edge = { x: centre.x + radius, y: centre.y };
  return [centre, edge]
    .map(toPosition)
    .map(({ lat, lng }) => `${lat},${lng}`)
    .join('|');
}
