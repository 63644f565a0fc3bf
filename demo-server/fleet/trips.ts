import type { Trip } from '../../src/app/components/trip-card/trip.ts';
import type { Routes } from '../routes.ts';
import { daysFromNow, stamp } from '../stamp.ts';
import type { World } from '../world.ts';

/** Trips that people keep by hand. */
export function trips({ web }: Routes, world: World) {
  let list: Trip[] = world.vehicles.slice(0, 12).flatMap(({ record: { vin } }, i) => [
    {
      id: 2 * i + 1,
      vin,
      tripStartTime: stamp(daysFromNow(-1)),
      tripEndTime: stamp(daysFromNow(-0.7)),
      Idle: '0:00:41:00',
      running: '0:05:12:30',
      status: 'inactive',
      odometer: 184.2,
    },
    {
      id: 2 * i + 2,
      vin,
      tripStartTime: stamp(daysFromNow(-0.1)),
      tripEndTime: null,
      Idle: null,
      running: null,
      status: 'active',
      odometer: null,
    },
  ]);

  const tripsOf = (vin: string, isActive: boolean) =>
    list.filter(trip => trip.vin === vin && (trip.status === 'active') === isActive);

  web.get('/report/get/tripStart', ({ query }) => tripsOf(query.vin, true));
  web.get('/report/get/tripEnd', ({ query }) => tripsOf(query.vin, false));

  web.post('/report/update/tripsummary', ({ body }) => {
    const trip = list.find(({ id }) => id === Number(body.id));
    if (!trip) return { message: 'Not found' };
    Object.assign(trip, { tripEndTime: body.tripEndtime, status: 'inactive' });
    return { message: 'Updated Successfully' };
  });

  web.delete('/report/delete/tripsummary', ({ query }) => {
    const before = list.length;
    list = list.filter(({ id }) => id !== Number(query.id));
    return { message: list.length < before ? 'Deleted Successfully' : 'Not found' };
  });
}
