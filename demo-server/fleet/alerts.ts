import type { Routes } from '../routes.ts';
import { listDates } from '../dates.ts';
import type { Vehicle, World } from '../world.ts';
import { listAlerts as alertsOf } from '../world/incidents.ts';

/** What happened to the vehicles day by day. Days go by the UTC date. */
export function alerts({ web }: Routes, world: World) {
  const onDay = (vehicles: Vehicle[], day: string) =>
    vehicles.flatMap(vehicle => alertsOf(vehicle, Date.parse(day), Date.parse(day) + 86_400_000));

  web.post<'vin' | 'userId' | 'toDate'>('/alert/mobileAlert', ({ body: { vin, userId, toDate } }) =>
    onDay(
      world.fleetOfUser(userId).filter(({ record }) => vin === 'All' || vin === record.vin),
      toDate,
    ),
  );

  web.get('/alert/alertcounts', ({ query: { userId, fromDate, toDate } }) => {
    const counts: Record<string, number> = {};
    for (const day of listDates(fromDate, toDate)) {
      for (const { alertTypes } of onDay(world.fleetOfUser(userId), day)) {
        counts[alertTypes] = (counts[alertTypes] ?? 0) + 1;
      }
    }
    return counts;
  });
}
