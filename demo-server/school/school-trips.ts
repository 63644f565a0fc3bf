import type { BusStop, DriverStop, Trip, TripKind } from '@app/skt/route/trip';
import { jsonAsPlainText, type Routes } from '../routes.ts';
import type { School, SchoolTrip } from '../world/school.ts';
import { turnIntoSchoolBus, findFreeBuses } from '../world/school-buses.ts';
import type { World } from '../world.ts';

type SentTrip = Record<
  'tripId' | 'routeName' | 'routetype' | 'plateNo' | 'name' | 'tripName' | 'tripStarttime' | 'tripEndtime' | 'schoolId',
  string | undefined
>;

type SentStop = Record<'stopPointId' | 'tripId' | 'stopName' | 'arrivalTime' | 'latlng', string | undefined>;

/**
 * Shown instead of a plate number for trips without a bus. The trip form sends it back unless the user chooses a bus.
 */
const plateOfMissingBus = '-';

const addedMessage = { message: 'Added Successfully' };
const updatedMessage = { message: 'Updated Successfully' };

/** Endpoints for school bus trips and their stops. */
export function addSchoolTripRoutes(routes: Routes, world: World) {
  addTripRoutes(routes, world);
  addStopRoutes(routes, world);
  addDriverStopRoutes(routes, world);
}

function addTripRoutes({ web }: Routes, world: World) {
  const { school } = world;
  const { trips, stops } = school;
  const findBus = (plateNo?: string) => world.fleet(school.companyId).find(({ record }) => record.plateNo === plateNo);

  web.get('/routetrip/getRoute', ({ query }) =>
    (query.companyId === school.companyId ? trips : []).map(({ vin, ...trip }): Trip => ({
      ...trip,
      plateNo: world.vehicle(vin)?.record.plateNo ?? plateOfMissingBus,
      showtripStarttime: formatTwelveHourTime(trip.tripStarttime),
      showtripEndtime: formatTwelveHourTime(trip.tripEndtime),
    })),
  );

  /**
   * Returns the buses available for a trip: those that don't have a trip in this direction yet, plus the trip's current
   * bus.
   */
  web.get('/routetrip/getVehiclename', ({ query: { trip: kind, plateno: currentPlateNo } }) => {
    const freePlates = findFreeBuses(world, kind as TripKind).map(({ record }) => record.plateNo);
    const isCurrentBusMissing = findBus(currentPlateNo) && !freePlates.includes(currentPlateNo);
    return isCurrentBusMissing ? [currentPlateNo, ...freePlates] : freePlates;
  });

  /** Returns an error message if the trip can't be saved, or `undefined` if it's valid. */
  const findTripError = (sentTrip: SentTrip, editedTrip?: SchoolTrip) => {
    const changesDirection = editedTrip && editedTrip.trip !== sentTrip.name;
    if (changesDirection && hasRiders(school, editedTrip)) return `Students ride on this ${editedTrip.trip} trip`;
    if (!sentTrip.tripName) return 'The trip has no name';
    if (!sentTrip.tripStarttime || !sentTrip.tripEndtime || sentTrip.tripEndtime <= sentTrip.tripStarttime)
      return 'The trip ends before it starts';

    const hasLostBus = editedTrip && sentTrip.plateNo === plateOfMissingBus;
    if (hasLostBus) return undefined;
    const bus = findBus(sentTrip.plateNo);
    if (!bus) return 'No such vehicle';
    const isBusTaken = trips
      .filterBy('vin', bus.record.vin)
      .some(trip => trip.trip === sentTrip.name && trip !== editedTrip);
    return isBusTaken ? `${sentTrip.plateNo} already has a ${sentTrip.name} trip` : undefined;
  };

  const toTripValues = (sentTrip: SentTrip) => ({
    vin: findBus(sentTrip.plateNo)?.record.vin,
    trip: sentTrip.name as TripKind,
    tripName: sentTrip.tripName!,
    tripStarttime: sentTrip.tripStarttime!,
    tripEndtime: sentTrip.tripEndtime!,
  });

  /** Turns a vehicle into a school bus that drives the trips assigned to it, unless it already is one. */
  const ensureBusDrivesTrips = (plateNo?: string) => {
    const bus = findBus(plateNo);
    if (bus && !bus.timetable) turnIntoSchoolBus(world, bus);
  };

  web.post<SentTrip>('/routetrip/addroute', ({ body }) => {
    const error = findTripError(body);
    if (error) return jsonAsPlainText({ message: error });
    ensureBusDrivesTrips(body.plateNo);
    const tripId = school.nextId();
    trips.add({ tripId, routeName: findFreeRouteName(school) ?? `BUS-${tripId}`, ...toTripValues(body) });
    return jsonAsPlainText(addedMessage);
  });

  web.post<SentTrip>('/routetrip/updateroute', ({ body }) => {
    const trip = trips.findBy('id', body.tripId);
    const error = trip ? findTripError(body, trip) : 'No such trip';
    if (!trip || error) return jsonAsPlainText({ message: error });
    ensureBusDrivesTrips(body.plateNo);
    trips.update(trip, toTripValues(body));
    const { routeName: newRouteName } = body;
    if (newRouteName) {
      const tripsOnRoute = trips.filterBy('routeName', trip.routeName);
      for (const tripOnRoute of tripsOnRoute) trips.update(tripOnRoute, { routeName: newRouteName });
    }
    return jsonAsPlainText(updatedMessage);
  });

  web.delete('/routetrip/deleteRoute', ({ query }) => {
    const trip = trips.findBy('id', query.tripid);
    if (!trip) return { message: 'No such trip' };
    if (hasRiders(school, trip)) return { message: 'Students ride on this trip' };
    for (const stop of stops.filterBy('tripId', trip.tripId)) stops.remove(stop);
    trips.remove(trip);
    return 'Deleted';
  });

  web.get('/routetrip/getRoutename', () => [...new Set(trips.map(({ routeName }) => routeName))]);
}

const hasRiders = (school: School, { tripId }: SchoolTrip) =>
  school.stops.filterBy('tripId', tripId).some(stop => school.listStudentsAtStop(stop).length);

/** Returns the first unused name from "BUS-A" to "BUS-Z", or `undefined` if they're all taken. */
const findFreeRouteName = ({ trips }: School) =>
  [...'ABCDEFGHIJKLMNOPQRSTUVWXYZ'].map(letter => `BUS-${letter}`).find(name => !trips.findBy('routeName', name));

function addStopRoutes({ web }: Routes, { school }: World) {
  const { trips, stops } = school;

  web.get('/routetrip/getBusstop', ({ query }) => {
    const trip = trips.findBy('id', query.tripId);
    if (!trip || query.schoolId !== school.companyId) return [];
    return school.listStops(trip).map(({ tripId: _, ...stop }): BusStop => stop);
  });

  web.post<SentStop>('/routetrip/addBusstop', ({ body: { tripId, stopName, arrivalTime, latlng } }) => {
    if (!tripId || !trips.findBy('id', tripId)) return { message: 'No such trip' };
    if (!stopName || !arrivalTime) return { message: 'A stop needs a name and a time' };
    stops.add({ stopPointId: school.nextId(), tripId, stopName, arrivalTime, ...toPositions(latlng) });
    return addedMessage;
  });

  web.post<SentStop>('/routetrip/updateBusstop', ({ body: { stopPointId, stopName, arrivalTime, latlng } }) => {
    const stop = stops.findBy('id', stopPointId);
    if (!stop) return { message: 'No such stop' };
    if (!stopName || !arrivalTime) return { message: 'A stop needs a name and a time' };
    stops.update(stop, { stopName, arrivalTime, ...toPositions(latlng) });
    return updatedMessage;
  });

  web.delete('/routetrip/deleteBusstop', ({ query }) => {
    const stop = stops.findBy('id', query.stopPointId);
    if (!stop) return 'No such stop';
    if (school.listStudentsAtStop(stop).length) return 'Students use this stop';
    stops.remove(stop);
    return 'success';
  });
}

/** Endpoints for the stops that bus drivers have recorded. The school office can add them to a trip. */
function addDriverStopRoutes({ web }: Routes, world: World) {
  const { school } = world;

  web.get('/routetrip/getDriverBusstop', ({ query: { schoolId, plateno, trip } }) =>
    school.driverStops
      .filter(stop => stop.trip === trip && world.vehicle(stop.vin)?.record.plateNo === plateno)
      .map(({ vin: _, ...stop }, i) => ({
        ...stop,
        plateno,
        mobileno: '9000000150',
        stopno: String(i + 1),
        status: 'New',
        companyid: schoolId,
      })),
  );

  web.post<(Pick<DriverStop, 'stopname' | 'arrivaltime' | 'latlng'> & { routeid: string })[]>(
    '/routetrip/addDriverBusstop',
    ({ body }) => {
      if (!body.length) return { message: 'There are no stops' };
      // Check every stop first, so that we add either all of them or none.
      for (const { routeid: tripId, stopname, arrivaltime } of body) {
        if (!school.trips.findBy('id', tripId)) return { message: 'No such trip' };
        const isOnTrip = school.stops
          .filterBy('tripId', tripId)
          .some(stop => stop.stopName === stopname && stop.arrivalTime === arrivaltime);
        if (isOnTrip) return { message: 'The trip has these stops already' };
      }
      for (const { routeid: tripId, stopname: stopName, arrivaltime: arrivalTime, latlng } of body) {
        school.stops.add({ stopPointId: school.nextId(), tripId, stopName, arrivalTime, ...toPositions(latlng) });
      }
      return addedMessage;
    },
  );
}

/**
 * Returns a stop's position (`latlng`) and the original text from the app (`editlatlng`), which is either a position or
 * a circle in the format "centre|point on the edge". Both are empty if the stop has no position yet.
 */
function toPositions(sentPosition = '') {
  const [centre] = sentPosition.split('|');
  return { latlng: centre, editlatlng: sentPosition };
}

/** Formats "14:05" as "2:05 PM". */
function formatTwelveHourTime(time: string) {
  const [hours, minutes] = time.split(':');
  return `${Number(hours) % 12 || 12}:${minutes} ${Number(hours) < 12 ? 'AM' : 'PM'}`;
}
