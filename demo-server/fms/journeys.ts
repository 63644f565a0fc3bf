import type { Trip } from '@app/components/books/trip';
import { serverPaths } from '../../src/app/services/server/server-paths.ts';
import type { Routes } from '../routes.ts';
import { isPlateOfCompany, toListedTrip } from '../world/books.ts';
import type { World } from '../world.ts';

type SavedTrip = Omit<Trip, 'distance' | 'duration' | 'cost' | 'status'> & { companyid: string };

/** Endpoints for hauliers' trips. Unless noted otherwise, `vin` contains the vehicle's plate number. */
export function addHaulierTripRoutes({ web, fms }: Routes, world: World) {
  const listVehicles = (companyId: string) =>
    world.visibleFleet(companyId).map(({ record }) => ({ vin: record.plateNo }));
  fms.get('/dashboard/getVehicleList', ({ query }) => listVehicles(query.companyid));
  fms.get('/dashboard/getCompanyVehicleList', ({ query }) => listVehicles(query.companyname));

  /** Returns a company's trips, newest first. */
  const listTrips = (companyId: string) =>
    world.trips
      .filterBy('companyId', companyId)
      .map(trip => toListedTrip(world, trip))
      .sort((a, b) => b.startdate.localeCompare(a.startdate));
  const listTripsOfVehicle = (companyId: string, plateNo?: string) =>
    listTrips(companyId).filter(({ vin }) => vin === plateNo);
  fms.get('/trip/getFmsTripAll', ({ query }) => listTrips(query.companyid));
  fms.get('/trip/getFmsTrip', ({ query }) => listTripsOfVehicle(query.companyid, query.vin));
  // Unlike in the other requests, `vin` really is the VIN here, not the number plate.
  fms.get('/trip/getFmsReportTrip', ({ query }) =>
    listTripsOfVehicle(query.companyid, world.vehicle(query.vin)?.record.plateNo),
  );

  let lastId = world.trips.length;
  fms.post<SavedTrip>(serverPaths.tripSaving, ({ body }) => {
    const { id, companyid: companyId, vin: plateNo, tripname: name } = body;
    const tripWithName = world.trips.filterBy('companyId', companyId).find(trip => trip.name === name);
    const isKnownPlate = isPlateOfCompany(world, companyId, plateNo, tripWithName);
    if (!isKnownPlate || !name.trim()) return { message: 'Invalid Data' };

    const start = { place: body.startlocation, time: body.startdate, odometer: body.startodometer };
    const end = { place: body.endlocation, time: body.enddate, odometer: body.endodometer };
    const isNewTrip = !id;
    if (isNewTrip) {
      if (tripWithName) return { message: 'Trip Name Already Exists' };
      world.trips.add({ id: String(++lastId), companyId, plateNo, name, start, end });
      return { message: 'Trip Saved Successfully' };
    }
    // Trips can't be renamed, because their entries refer to them by name.
    if (tripWithName?.id !== String(id)) return { message: 'Invalid Data' };
    world.trips.update(tripWithName, { plateNo, start, end });
    return { message: 'Trip Updated Successfully' };
  });

  web.delete('/trip/deleteFmsTrip', ({ query }) => {
    const trip = world.trips.filterBy('companyId', query.companyid).find(({ id }) => id === query.id);
    if (!trip) return { message: 'Invalid Data' };
    world.trips.remove(trip);
    return 'deleted';
  });
}
