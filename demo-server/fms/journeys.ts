import type { Trip } from '@app/components/books/trip';
import { openPaths } from '../../src/app/services/server/open-paths.ts';
import type { Routes } from '../routes.ts';
import { listedTrip, vehicleCalled } from '../world/books.ts';
import type { World } from '../world.ts';

type SavedTrip = Omit<Trip, 'distance' | 'duration' | 'cost' | 'status'> & { companyid: string };

/** The vehicles of hauliers, by their plates, and their trips. */
export function journeys({ web, fms }: Routes, world: World) {
  const vehicles = (companyId: string) => world.fleetInSight(companyId).map(({ record }) => ({ vin: record.plateNo }));
  fms.get('/dashboard/getVehicleList', ({ query }) => vehicles(query.companyid));
  fms.get('/dashboard/getCompanyVehicleList', ({ query }) => vehicles(query.companyname));

  /** The newest first. */
  const trips = (companyId: string) =>
    world.trips
      .of('companyId', companyId)
      .map(trip => listedTrip(world, trip))
      .sort((a, b) => b.startdate.localeCompare(a.startdate));
  fms.get('/trip/getFmsTripAll', ({ query }) => trips(query.companyid));
  fms.get('/trip/getFmsTrip', ({ query }) => trips(query.companyid).filter(({ vin }) => vin === query.vin));
  fms.get('/trip/getFmsReportTrip', ({ query }) => {
    const plateNo = world.vehicle(query.vin)?.record.plateNo;
    return trips(query.companyid).filter(({ vin }) => vin === plateNo);
  });

  let last = world.trips.length;
  fms.post<SavedTrip>(openPaths.tripSaving, ({ body }) => {
    const { id, companyid: companyId, tripname } = body;
    const name = tripname.trim();
    const vehicle = vehicleCalled(world, companyId, body.vin);
    if (!vehicle || !name) return { message: 'Invalid Data' };
    const start = { place: body.startlocation, time: body.startdate, odometer: String(body.startodometer) };
    const end = { place: body.endlocation, time: body.enddate.trim(), odometer: String(body.endodometer) };
    const own = world.trips.of('companyId', companyId);
    const namesake = own.find(trip => trip.name === name);
    if (!id) {
      if (namesake) return { message: 'Trip Name Already Exists' };
      world.trips.add({ id: String(++last), companyId, vehicle, name, start, end });
      return { message: 'Trip Saved Successfully' };
    }
    // Its entries hang on the name.
    if (namesake?.id !== String(id)) return { message: 'Invalid Data' };
    world.trips.change(namesake, { vehicle, start, end });
    return { message: 'Trip Updated Successfully' };
  });

  web.delete('/trip/deleteFmsTrip', ({ query }) => {
    const trip = world.trips.of('companyId', query.companyid).find(({ id }) => id === query.id);
    if (!trip) return { message: 'Invalid Data' };
    world.trips.remove(trip);
    return 'deleted';
  });
}
