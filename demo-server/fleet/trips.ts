import type { Trip } from '@app/components/trip-card/trip';
import type { Routes } from '../routes.ts';
import { daysFromNow, duration, stamp, startOfDay } from '../stamp.ts';
import type { Vehicle, World } from '../world.ts';
import { stretches, totals } from '../world/driving.ts';

/** Trips that people keep by hand. */
export function trips({ web }: Routes, world: World) {
  const yesterday = startOfDay(Date.now(), -1);
  let list: Trip[] = world.vehicles.slice(0, 12).flatMap((vehicle, i) => {
    const begun = { id: 2 * i + 1, vin: vehicle.record.vin, tripStartTime: stamp(new Date(yesterday + 7 * hour)) };
    return [
      { ...begun, ...ended(vehicle, yesterday + 7 * hour, yesterday + 18 * hour) },
      { ...begun, id: 2 * i + 2, tripStartTime: stamp(daysFromNow(-0.1)), ...unknown, status: 'active' },
    ];
  });

  const tripsOf = (vin: string, isActive: boolean): Trip[] =>
    list.filter(trip => trip.vin === vin && (trip.status === 'active') === isActive);

  web.get('/report/get/tripStart', ({ query }) => tripsOf(query.vin, true));
  web.get('/report/get/tripEnd', ({ query }) => tripsOf(query.vin, false));

  web.post<'id'>('/report/update/tripsummary', ({ body }) => {
    const trip = list.find(({ id }) => id === Number(body.id));
    const vehicle = world.vehicle(trip?.vin);
    if (!trip || !vehicle) return { message: 'Not found' };
    Object.assign(trip, ended(vehicle, Date.parse(trip.tripStartTime), Date.now()));
    return { message: 'Updated Successfully' };
  });

  web.post<'vin' | 'tripStarttime' | 'tripEndtime' | 'status'>('/report/add/tripsummary', ({ body }) => {
    const { vin, tripStarttime, tripEndtime, status } = body;
    const id = 1 + Math.max(0, ...list.map(trip => Number(trip.id)));
    const tripStartTime = stamp(new Date(tripStarttime));
    list.push({ id, vin, tripStartTime, ...unknown, tripEndTime: tripEndtime, status });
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

/** What the vehicle did on its trip. */
function ended(vehicle: Vehicle, begin: number, end: number) {
  const { metres, time } = totals(stretches(vehicle, begin, end));
  return {
    tripEndTime: stamp(new Date(end)),
    Idle: duration(time.Idle ?? 0),
    running: duration((time.Running ?? 0) + (time.Overspeed ?? 0)),
    odometer: (metres / 1000).toFixed(1),
    status: 'inactive',
  };
}
