import { Random } from '../city/random.ts';
import type { Routes } from '../routes.ts';
import { dateStamp, daysFromNow } from '../stamp.ts';
import type { World } from '../world.ts';

/** What a vehicle's panels show of its last days. The same vehicle has the same history each time. */
export function vehicleHistory({ web }: Routes, world: World) {
  const find = (vin: string) => {
    const found = world.vehicle(vin);
    return found && { ...found, random: new Random(Number(vin.slice(-6)) || 1) };
  };
  /** Newest first, today included. */
  const lastDays = (count: number) => Array.from({ length: count }, (_, i) => dateStamp(daysFromNow(-i)));

  web.get('/device/new/odometerdetails', ({ query }) => {
    const found = find(query.vin);
    if (!found) return {};
    const { record, random } = found;
    const isFuel = record.icon === 'TRUCK';
    return {
      odometer: lastDays(7).map(date => ({ date, odometer: random.between(0, 180).toFixed(1) })),
      isFuel,
      ...(isFuel && { fuel: `${random.whole(20, 180)} l` }),
      engine: { today: `0${random.whole(0, 8)}:24:10`, total: `${random.whole(300, 9000)}:05:59` },
    };
  });

  web.get('/device/dooropendata', ({ query }) =>
    lastDays(5).map(date => ({ date, count: find(query.vin)?.random.whole(0, 30) ?? 0 })),
  );

  web.get('/device/powerfaildata', ({ query }) => {
    const failures = find(query.vin)?.random.whole(0, 3) ?? 0;
    return lastDays(failures).map((date, i) => ({ date, from: `0${i + 2}:10`, to: `0${i + 2}:55` }));
  });

  web.post('/simcard/chartSummary/temperature', ({ body }) => {
    const found = find(body.vin);
    if (!found?.record.isTempSensor) return [];
    const Hours = Array.from({ length: 24 }, (_, hour) => `${String(hour).padStart(2, '0')}:00`);
    const around = (degrees: number) => Hours.map(() => Math.round(degrees + found.random.between(-2, 2)));
    return [{ Hours }, { temp1: around(5), temp2: around(-18) }];
  });

  web.get('/device/filtervin', ({ query }) => {
    const managers = world.company(query.compId)?.users.slice(1) ?? [];
    const fleet = world.fleet(query.compId);
    return Object.fromEntries(
      managers.map(({ id }, i) => [
        id,
        fleet.filter((_, n) => n % managers.length === i).map(({ record }) => record.vin),
      ]),
    );
  });
}
