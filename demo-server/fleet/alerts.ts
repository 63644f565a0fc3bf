import type { Routes } from '../routes.ts';
import { listDates } from '../dates.ts';
import type { Vehicle, World } from '../world.ts';
import { listAlerts } from '../world/incidents.ts';

/** Milliseconds */
const dayLength = 86_400_000;

/** Endpoints for vehicle alerts. The dates in these requests are in UTC. */
export function addAlertRoutes({ web }: Routes, world: World) {
  const listAlertsOfDay = (vehicles: Vehicle[], utcDate: string) => {
    const start = Date.parse(utcDate);
    return vehicles.flatMap(vehicle => listAlerts(vehicle, start, start + dayLength));
  };

  web.post<'vin' | 'userId' | 'toDate'>('/alert/mobileAlert', ({ body: { vin, userId, toDate } }) => {
    const fleet = world.fleetOfUser(userId);
    const vehicles = vin === 'All' ? fleet : fleet.filter(({ record }) => record.vin === vin);
    return listAlertsOfDay(vehicles, toDate);
  });

  web.get('/alert/alertcounts', ({ query: { userId, fromDate, toDate } }) => {
    const countByType: Record<string, number> = {};
    for (const date of listDates(fromDate, toDate)) {
      for (const { alertTypes: type } of listAlertsOfDay(world.fleetOfUser(userId), date)) {
        countByType[type] = (countByType[type] ?? 0) + 1;
      }
    }
    return countByType;
  });
}
