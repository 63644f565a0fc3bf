import type { Trip } from '@app/components/trip-card/trip';
import { momentFrom } from '../../src/app/services/dates.ts';
import type { Routes } from '../routes.ts';
import { daysFromNow, formatDuration, formatDateTime, startOfDay } from '../dates.ts';
import type { Vehicle, World } from '../world.ts';
import { listActivities, sumActivities } from '../world/driving.ts';

type SentTrip = Record<'vin' | 'tripStarttime' | 'status', string> &
  Record<'tripEndtime' | 'idle' | 'running' | 'odometer', string | null>;

/** Trips that people keep by hand. */
export function trips({ web }: Routes, world: World) {
  const yesterday = startOfDay(Date.now(), -1);
  let list: Trip[] = world.vehicles.slice(0, 12).flatMap((vehicle, i) => {
    const { vin } = vehicle.record;
    const begun = (time: number) => ({ vin, tripStartTime: startText(new Date(time)), ...unknown });
    const over = {
      ...begun(yesterday + 7 * hour),
      id: 2 * i + 1,
      tripEndTime: endText(new Date(yesterday + 18 * hour)),
    };
    return [
      { ...over, ...driven(vehicle, over) },
      { ...begun(Number(daysFromNow(-0.1))), id: 2 * i + 2, status: 'active' },
    ];
  });

  const tripsOf = (vin: string, isActive: boolean): Trip[] =>
    list.filter(trip => trip.vin === vin && (trip.status === 'active') === isActive);

  web.get('/report/get/tripStart', ({ query }) => tripsOf(query.vin, true));
  web.get('/report/get/tripEnd', ({ query }) => tripsOf(query.vin, false));

  web.post<SentTrip & { id: Trip['id'] }>('/report/update/tripsummary', ({ body }) => {
    const trip = list.find(({ id }) => id === Number(body.id));
    const vehicle = world.vehicle(trip?.vin);
    if (!trip || !vehicle) return { message: 'Not found' };
    Object.assign(trip, listed(body));
    Object.assign(trip, driven(vehicle, trip));
    return { message: 'Updated Successfully' };
  });

  web.post<SentTrip>('/report/add/tripsummary', ({ body }) => {
    list.push({ ...listed(body), id: 1 + Math.max(0, ...list.map(trip => Number(trip.id))) });
    return { message: 'Added Successfully' };
  });

  web.delete('/report/delete/tripsummary', ({ query }) => {
    const before = list.length;
    list = list.filter(({ id }) => id !== Number(query.id));
    return { message: list.length < before ? 'Deleted Successfully' : 'Not found' };
  });
}

const hour = 3_600_000;
const unknown = { tripEndTime: null, Idle: null, running: null, odometer: null };

/** The lists spell some keys in another way. */
const listed = ({ vin, tripStarttime, tripEndtime, idle, running, status, odometer }: SentTrip) => ({
  vin,
  tripStartTime: tripStarttime,
  tripEndTime: tripEndtime,
  Idle: idle,
  running,
  status,
  odometer,
});

/** As the app writes them, without leading zeros. */
const startText = (time: Date) => formatDateTime(time).replace(/\b0(?=\d)/g, '');
const endText = (time: Date) => startText(time).replace(/^(\d+)-(\d+)-(\d+)/, '$3/$2/$1');

/** What the vehicle did on a trip that is over. */
function driven(vehicle: Vehicle, { tripStartTime, tripEndTime }: Pick<Trip, 'tripStartTime' | 'tripEndTime'>) {
  const [begin, end] = [tripStartTime, tripEndTime].map(time => Number(momentFrom(time)));
  // The last second counts.
  const { metres, time } = sumActivities(listActivities(vehicle, begin, end + 1000));
  return {
    Idle: formatDuration(time.Idle ?? 0),
    running: formatDuration((time.Running ?? 0) + (time.Overspeed ?? 0)),
    odometer: (metres / 1000).toFixed(1),
    status: 'inactive',
  };
}
