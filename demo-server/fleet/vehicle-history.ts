import type { Readings } from '@app/fleet/live/gridview-tab/detail-view/temprature-range/temprature-range.component';
import type { OdometerDetails } from '@app/components/week-odometer/week-odometer.component';
import type { Managers } from '@app/fleet/live/gridview-tab/grid-filter/gridfilter/choices';
import type { Routes } from '../routes.ts';
import { formatTime, formatDate, formatDuration, startOfDay } from '../dates.ts';
import type { World } from '../world.ts';
import { sumActivitiesOfDay, listActivities, sumActivities } from '../world/driving.ts';
import { listDoorOpenings, listPowerFailures, temperaturesAt } from '../world/incidents.ts';

/** What a vehicle's panels show of its last days. */
export function vehicleHistory({ web }: Routes, world: World) {
  /** Newest first, today included. */
  const lastDays = (count: number) => Array.from({ length: count }, (_, i) => startOfDay(Date.now(), -i));

  web.get('/device/new/odometerdetails', ({ query }): OdometerDetails | Record<string, never> => {
    const vehicle = world.vehicle(query.vin);
    if (!vehicle) return {};
    const { icon, finalEngineValue } = vehicle.record;
    const days = lastDays(7).map(day => ({ date: formatDate(new Date(day)), ...sumActivitiesOfDay(vehicle, day) }));
    const engine = ({ Running = 0, Overspeed = 0, Idle = 0 }) => formatDuration(Running + Overspeed + Idle).slice(2);
    const sinceFitted = () => sumActivities(listActivities(vehicle, 0, Date.now())).time;
    return {
      odometer: days.map(({ date, metres }) => ({ date, odometer: (metres / 1000).toFixed(1) })),
      isFuel: icon === 'TRUCK',
      ...(icon === 'TRUCK' && { fuel: `${Math.round((vehicle.record.odometer / 1000) % 180)} l` }),
      engine: {
        today: engine(days[0].time),
        total: finalEngineValue ? `${finalEngineValue}:00` : engine(sinceFitted()),
      },
    };
  });

  web.get('/device/dooropendata', ({ query }) => {
    const vehicle = world.vehicle(query.vin);
    return lastDays(5).map(day => ({
      date: formatDate(new Date(day)),
      count: vehicle ? listDoorOpenings(vehicle, day, startOfDay(day, 1)).length : 0,
    }));
  });

  web.get('/device/powerfaildata', ({ query }) => {
    const vehicle = world.vehicle(query.vin);
    const failures = vehicle ? listPowerFailures(vehicle, startOfDay(Date.now(), -30), Date.now()) : [];
    return failures.reverse().map(({ begin, end }) => ({
      date: formatDate(new Date(begin)),
      from: formatTime(new Date(begin)).slice(0, 5),
      to: formatTime(new Date(end)).slice(0, 5),
    }));
  });

  web.post<'vin'>('/simcard/chartSummary/temperature', ({ body }): Readings => {
    const vehicle = world.vehicle(body.vin);
    if (!vehicle?.record.isTempSensor) return [];
    const midnight = startOfDay(Date.now());
    const hours = Array.from({ length: 24 }, (_, hour) => midnight + hour * 3_600_000).filter(
      hour => hour <= Date.now(),
    );
    const measured = hours.map(hour => temperaturesAt(vehicle, hour));
    return [
      { Hours: hours.map(hour => formatTime(new Date(hour)).slice(0, 5)) },
      { temp1: measured.map(([first]) => first), temp2: measured.map(([, second]) => second) },
    ];
  });

  web.get('/device/filtervin', ({ query }): Managers => {
    const users = world.company(query.compId)?.users.slice(1) ?? [];
    const fleet = world.visibleFleet(query.compId);
    const vinsOf = (id: string) =>
      fleet.filter(({ managerIds }) => managerIds.includes(id)).map(({ record }) => record.vin);
    return Object.fromEntries(users.map(({ id }) => [id, vinsOf(id)]));
  });
}
