import type { Trip } from '@app/components/trip-card/trip';
import { parseDateTime } from '../../src/app/services/dates.ts';
import type { Routes } from '../routes.ts';
import { daysFromNow, formatDateTime, startOfDay } from '../dates.ts';
import type { Vehicle, World } from '../world.ts';
import { listActivities, sumActivities } from '../world/driving.ts';
import { formatStatusDurations } from './status-durations.ts';

type SentTrip = Record<'vin' | 'tripStarttime' | 'status', string> &
  Record<'tripEndtime' | 'idle' | 'running' | 'odometer', string | null>;

/** Milliseconds */
const hour = 3_600_000;

/** Endpoints for trips that users start and end manually. */
export function addTripRoutes({ web }: Routes, world: World) {
  let storedTrips: Trip[] = world.vehicles.slice(0, 12).flatMap(createInitialTrips);

  const isActive = ({ status }: Trip) => status === 'active';

  web.get('/report/get/tripStart', ({ query }) => storedTrips.filter(trip => trip.vin === query.vin && isActive(trip)));
  web.get('/report/get/tripEnd', ({ query }) => storedTrips.filter(trip => trip.vin === query.vin && !isActive(trip)));

  web.post<SentTrip & { id: Trip['id'] }>('/report/update/tripsummary', ({ body }) => {
    const trip = storedTrips.find(({ id }) => id === Number(body.id));
    const vehicle = world.vehicle(trip?.vin);
    if (!trip || !vehicle) return { message: 'Not found' };
    Object.assign(trip, toTrip(body));
    Object.assign(trip, summarizeTrip(vehicle, trip));
    return { message: 'Updated Successfully' };
  });

  web.post<SentTrip>('/report/add/tripsummary', ({ body }) => {
    const highestId = Math.max(0, ...storedTrips.map(({ id }) => Number(id)));
    storedTrips.push({ ...toTrip(body), id: highestId + 1 });
    return { message: 'Added Successfully' };
  });

  web.delete('/report/delete/tripsummary', ({ query }) => {
    const otherTrips = storedTrips.filter(({ id }) => id !== Number(query.id));
    const isDeleted = otherTrips.length < storedTrips.length;
    storedTrips = otherTrips;
    return { message: isDeleted ? 'Deleted Successfully' : 'Not found' };
  });
}

/** Creates a trip that ended yesterday and one that is still active. */
function createInitialTrips(vehicle: Vehicle, vehicleIndex: number): Trip[] {
  const { vin } = vehicle.record;
  const yesterday = startOfDay(Date.now(), -1);
  const endedTrip = {
    id: 2 * vehicleIndex + 1,
    vin,
    tripStartTime: formatStartTime(new Date(yesterday + 7 * hour)),
    tripEndTime: formatEndTime(new Date(yesterday + 18 * hour)),
  };
  const fewHoursAgo = daysFromNow(-0.1);
  const activeTrip = {
    id: 2 * vehicleIndex + 2,
    vin,
    tripStartTime: formatStartTime(fewHoursAgo),
    tripEndTime: null,
    Idle: null,
    running: null,
    odometer: null,
    status: 'active',
  };
  return [{ ...endedTrip, ...summarizeTrip(vehicle, endedTrip) }, activeTrip];
}

/** Converts a submitted trip to the format used in trip lists, where some keys are capitalised differently. */
const toTrip = ({ vin, tripStarttime, tripEndtime, idle, running, status, odometer }: SentTrip) => ({
  vin,
  tripStartTime: tripStarttime,
  tripEndTime: tripEndtime,
  Idle: idle,
  running,
  status,
  odometer,
});

/** Formats a start time like the app does, without leading zeros: "2026-1-5 7:0:0". */
const formatStartTime = (time: Date) => formatDateTime(time).replace(/\b0(?=\d)/g, '');
/** Formats an end time like the app does, with the day first and no leading zeros: "5/1/2026 18:0:0". */
const formatEndTime = (time: Date) => formatStartTime(time).replace(/^(\d+)-(\d+)-(\d+)/, '$3/$2/$1');

/** Calculates the distance, running time and idle time of a trip that has ended. */
function summarizeTrip(vehicle: Vehicle, { tripStartTime, tripEndTime }: Pick<Trip, 'tripStartTime' | 'tripEndTime'>) {
  const begin = Number(parseDateTime(tripStartTime));
  // End times are only precise to the second, so include that whole second.
  const end = Number(parseDateTime(tripEndTime)) + 1000;
  const { metres, durationByStatus } = sumActivities(listActivities(vehicle, begin, end));
  const { idle, running } = formatStatusDurations(durationByStatus);
  return { Idle: idle, running, odometer: (metres / 1000).toFixed(1), status: 'inactive' };
}
