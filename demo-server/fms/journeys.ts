import type { Trip } from '@app/components/books/trip';
import { openPaths } from '../../src/app/services/server/open-paths.ts';
import type { Routes } from '../routes.ts';
import { isPlateOfCompany, toListedTrip } from '../world/books.ts';
import type { World } from '../world.ts';

type SavedTrip = Omit<Trip, 'distance' | 'duration' | 'cost' | 'status'> & { companyid: string };

/** The vehicles of hauliers, by their plates, and their trips. */
export function journeys({ web, fms }: Routes, world: World) {
  const vehicles = (companyId: string) => world.visibleFleet(companyId).map(({ record }) => ({ vin: record.plateNo }));
  fms.get('/dashboard/getVehicleList', ({ query }) => vehicles(query.companyid));
  fms.get('/dashboard/getCompanyVehicleList', ({ query }) => vehicles(query.companyname));

  /** The newest first. */
  const trips = (companyId: string) =>
    world.trips
      .filterBy('companyId', companyId)
      .map(trip => toListedTrip(world, trip))
      .sort((a, b) => b.startdate.localeCompare(a.startdate));
  fms.get('/trip/getFmsTripAll', ({ query }) => trips(query.companyid));
  fms.get('/trip/getFmsTrip', ({ query }) => trips(query.companyid).filter(({ vin }) => vin === query.vin));
  fms.get('/trip/getFmsReportTrip', ({ query }) => {
    const plateNo = world.vehicle(query.vin)?.record.plateNo;
    return trips(query.companyid).filter(({ vin }) => vin === plateNo);
  });

  let last = world.trips.length;
  fms.post<SavedTrip>(openPaths.tripSaving, ({ body }) => {
    const { id, companyid: companyId, vin: plateNo, tripname: name } = body;
    const namesake = world.trips.filterBy('companyId', companyId).find(trip => trip.name === name);
    if (!isPlateOfCompany(world, companyId, plateNo, namesake) || !name.trim()) return { message: 'Invalid Data' };
    const start = { place: body.startlocation, time: body.startdate, odometer: body.startodometer };
    const end = { place: body.endlocation, time: body.enddate, odometer: body.endodometer };
    if (!id) {
      if (namesake) return { message: 'Trip Name Already Exists' };
      world.trips.add({ id: String(++last), companyId, plateNo, name, start, end });
      return { message: 'Trip Saved Successfully' };
    }
    // Its entries hang on the name.
    if (namesake?.id !== String(id)) return { message: 'Invalid Data' };
    world.trips.update(namesake, { plateNo, start, end });
    return { message: 'Trip Updated Successfully' };
  });

  web.delete('/trip/deleteFmsTrip', ({ query }) => {
    const trip = world.trips.filterBy('companyId', query.companyid).find(({ id }) => id === query.id);
    if (!trip) return { message: 'Invalid Data' };
    world.trips.remove(trip);
    return 'deleted';
  });
}
