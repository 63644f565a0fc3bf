import type { BusStop, DriverStop, Trip, TripKind } from '@app/skt/route/trip';
import type { Routes } from '../routes.ts';
import type { SchoolTrip } from '../world/school.ts';
import { driveSchoolTrips, findFreeBuses } from '../world/school-buses.ts';
import type { World } from '../world.ts';

type SentTrip = Record<
  'tripId' | 'routeName' | 'routetype' | 'plateNo' | 'name' | 'tripName' | 'tripStarttime' | 'tripEndtime' | 'schoolId',
  string | undefined
>;

type SentStop = Record<'stopPointId' | 'tripId' | 'stopName' | 'arrivalTime' | 'latlng', string | undefined>;

const added = { message: 'Added Successfully' };
const updated = { message: 'Updated Successfully' };

/** The trips of the school's buses, and where they stop. */
export function schoolTrips({ web }: Routes, world: World) {
  const { school } = world;
  const { trips, stops } = school;
  const busOf = (plateNo?: string) => world.fleet(school.companyId).find(({ record }) => record.plateNo === plateNo);

  web.get('/routetrip/getRoute', ({ query }) =>
    (query.companyId === school.companyId ? trips : []).map(({ vin, ...trip }): Trip => ({
      ...trip,
      plateNo: world.vehicle(vin)?.record.plateNo ?? '-',
      showtripStarttime: ofTwelve(trip.tripStarttime),
      showtripEndtime: ofTwelve(trip.tripEndtime),
    })),
  );

  /** Those without a trip of this kind, and the one that the edited trip has. */
  web.get('/routetrip/getVehiclename', ({ query }) => {
    const plates = findFreeBuses(world, query.trip as TripKind).map(({ record }) => record.plateNo);
    return busOf(query.plateno) && !plates.includes(query.plateno) ? [query.plateno, ...plates] : plates;
  });

  const problemOf = (sent: SentTrip, before?: SchoolTrip) => {
    const bus = busOf(sent.plateNo);
    const hasRiders = before && stops.filterBy('tripId', before.tripId).some(stop => school.studentsAtStop(stop).length);
    if (hasRiders && before.trip !== sent.name) return `Students ride on this ${before.trip} trip`;
    if (!sent.tripName) return 'The trip has no name';
    if (!sent.tripStarttime || !sent.tripEndtime || sent.tripEndtime <= sent.tripStarttime)
      return 'The trip ends before it starts';
    if (!bus) return sent.plateNo === '-' && before ? undefined : 'No such vehicle';
    const isOnTrip = trips.filterBy('vin', bus.record.vin).some(trip => trip.trip === sent.name && trip !== before);
    return isOnTrip ? `${sent.plateNo} already has a ${sent.name} trip` : undefined;
  };
  const told = (sent: SentTrip) => {
    const bus = busOf(sent.plateNo);
    if (bus && !bus.timetable) driveSchoolTrips(world, bus);
    return {
      vin: bus?.record.vin,
      trip: sent.name as TripKind,
      tripName: sent.tripName!,
      tripStarttime: sent.tripStarttime!,
      tripEndtime: sent.tripEndtime!,
    };
  };

  /** The trip gets a route of its own. */
  web.post<SentTrip>('/routetrip/addroute', ({ body }) => {
    const message = problemOf(body);
    if (message) return JSON.stringify({ message });
    const routeName = letters.map(letter => `BUS-${letter}`).find(name => !trips.findBy('routeName', name));
    const tripId = school.nextId();
    trips.add({ tripId, routeName: routeName ?? `BUS-${tripId}`, ...told(body) });
    return JSON.stringify(added);
  });

  /** A new name is that of the whole route. */
  web.post<SentTrip>('/routetrip/updateroute', ({ body }) => {
    const trip = trips.findBy('id', body.tripId);
    const message = trip ? problemOf(body, trip) : 'No such trip';
    if (message) return JSON.stringify({ message });
    trips.update(trip!, told(body));
    const { routeName } = body;
    if (routeName) for (const each of trips.filterBy('routeName', trip!.routeName)) trips.update(each, { routeName });
    return JSON.stringify(updated);
  });

  web.delete('/routetrip/deleteRoute', ({ query }) => {
    const trip = trips.findBy('id', query.tripid);
    if (!trip) return { message: 'No such trip' };
    const own = stops.filterBy('tripId', trip.tripId);
    if (own.some(stop => school.studentsAtStop(stop).length)) return { message: 'Students ride on this trip' };
    own.forEach(stops.remove);
    trips.remove(trip);
    return 'Deleted';
  });

  web.get('/routetrip/getRoutename', () => [...new Set(trips.map(({ routeName }) => routeName))]);

  web.get('/routetrip/getBusstop', ({ query }) => {
    const trip = trips.findBy('id', query.tripId);
    if (!trip || query.schoolId !== school.companyId) return [];
    return school.stopsOf(trip).map(({ tripId: _, ...stop }): BusStop => stop);
  });

  web.post<SentStop>('/routetrip/addBusstop', ({ body: { tripId, stopName, arrivalTime, latlng } }) => {
    if (!trips.findBy('id', tripId)) return { message: 'No such trip' };
    if (!stopName || !arrivalTime) return { message: 'A stop needs a name and a time' };
    stops.add({ stopPointId: school.nextId(), tripId: tripId!, stopName, arrivalTime, ...placed(latlng) });
    return added;
  });

  web.post<SentStop>('/routetrip/updateBusstop', ({ body: { stopPointId, stopName, arrivalTime, latlng } }) => {
    const stop = stops.findBy('id', stopPointId);
    if (!stop) return { message: 'No such stop' };
    if (!stopName || !arrivalTime) return { message: 'A stop needs a name and a time' };
    stops.update(stop, { stopName, arrivalTime, ...placed(latlng) });
    return updated;
  });

  web.delete('/routetrip/deleteBusstop', ({ query }) => {
    const stop = stops.findBy('id', query.stopPointId);
    if (!stop) return 'No such stop';
    if (school.studentsAtStop(stop).length) return 'Students use this stop';
    stops.remove(stop);
    return 'success';
  });

  driverStops({ web }, world);
}

function driverStops({ web }: Pick<Routes, 'web'>, world: World) {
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
      for (const { routeid: tripId, stopname, arrivaltime } of body) {
        if (!school.trips.findBy('id', tripId)) return { message: 'No such trip' };
        const isKnown = school.stops
          .filterBy('tripId', tripId)
          .some(stop => stop.stopName === stopname && stop.arrivalTime === arrivaltime);
        if (isKnown) return { message: 'The trip has these stops already' };
      }
      for (const { routeid: tripId, stopname: stopName, arrivaltime: arrivalTime, latlng } of body) {
        school.stops.add({ stopPointId: school.nextId(), tripId, stopName, arrivalTime, ...placed(latlng) });
      }
      return added;
    },
  );
}

const letters = [...'ABCDEFGHIJKLMNOPQRSTUVWXYZ'];

/** A stop lies in the middle of its circle, if it has one. */
const placed = (latlng = '') => ({ latlng: latlng.split('|')[0], editlatlng: latlng });

function ofTwelve(time: string) {
  const [hours, minutes] = time.split(':');
  return `${Number(hours) % 12 || 12}:${minutes} ${Number(hours) < 12 ? 'AM' : 'PM'}`;
}
