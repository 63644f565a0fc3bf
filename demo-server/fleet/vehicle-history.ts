import type { Readings } from '@app/fleet/live/gridview-tab/detail-view/temprature-range/temprature-range.component';
import type { OdometerDetails } from '@app/components/week-odometer/week-odometer.component';
import type { VinsByManager } from '@app/fleet/live/gridview-tab/grid-filter/gridfilter/choices';
import type { Routes } from '../routes.ts';
import { formatTime, formatDate, formatDuration, startOfDay, startOfNextDay } from '../dates.ts';
import type { Vehicle, World } from '../world.ts';
import { sumActivitiesOfDay, listActivities, sumActivities } from '../world/driving.ts';
import { listDoorOpenings, listPowerFailures, getTemperaturesAt } from '../world/incidents.ts';

/** Endpoints for a vehicle's recent readings and incidents, and for the vehicles assigned to each fleet manager. */
export function addVehicleHistoryRoutes({ web }: Routes, world: World) {
  web.get('/device/new/odometerdetails', ({ query }): OdometerDetails | Record<string, never> => {
    const vehicle = world.vehicle(query.vin);
    if (!vehicle) return {};
    const days = listLastDays(7).map(dayStart => ({ dayStart, ...sumActivitiesOfDay(vehicle, dayStart) }));
    const [today] = days;
    const hasFuelSensor = vehicle.record.icon === 'TRUCK';
    return {
      odometer: days.map(({ dayStart, metres }) => ({
        date: formatDate(new Date(dayStart)),
        odometer: (metres / 1000).toFixed(1),
      })),
      isFuel: hasFuelSensor,
      ...(hasFuelSensor && { fuel: `${Math.round((vehicle.record.odometer / 1000) % 180)} l` }),
      engine: { today: formatEngineHours(today.durationByStatus), total: findTotalEngineHours(vehicle) },
    };
  });

  web.get('/device/dooropendata', ({ query }) => {
    const vehicle = world.vehicle(query.vin);
    return listLastDays(5).map(dayStart => ({
      date: formatDate(new Date(dayStart)),
      count: vehicle ? listDoorOpenings(vehicle, dayStart, startOfNextDay(dayStart)).length : 0,
    }));
  });

  web.get('/device/powerfaildata', ({ query }) => {
    const vehicle = world.vehicle(query.vin);
    if (!vehicle) return [];
    const failures = listPowerFailures(vehicle, startOfDay(Date.now(), -30), Date.now());
    return failures.reverse().map(({ begin, end }) => ({
      date: formatDate(new Date(begin)),
      from: formatHourAndMinute(begin),
      to: formatHourAndMinute(end),
    }));
  });

  web.post<'vin'>('/simcard/chartSummary/temperature', ({ body }): Readings => {
    const vehicle = world.vehicle(body.vin);
    if (!vehicle?.record.isTempSensor) return [];
    const hoursOfToday: number[] = [];
    for (let time = startOfDay(Date.now()); time <= Date.now(); time += hour) hoursOfToday.push(time);
    const readings = hoursOfToday.map(time => getTemperaturesAt(vehicle, time));
    return [
      { Hours: hoursOfToday.map(formatHourAndMinute) },
      { temp1: readings.map(([zone1]) => zone1), temp2: readings.map(([, zone2]) => zone2) },
    ];
  });

  web.get('/device/filtervin', ({ query }): VinsByManager => {
    const fleet = world.visibleFleet(query.compId);
    const listVins = (managerId: string) =>
      fleet.filter(({ managerIds }) => managerIds.includes(managerId)).map(({ record }) => record.vin);
    return Object.fromEntries(world.listFleetManagers(query.compId).map(({ id }) => [id, listVins(id)]));
  });
}

/** In milliseconds. */
const hour = 3_600_000;

/** Returns the midnight timestamps of the last `count` days, starting with today. */
const listLastDays = (count: number) => Array.from({ length: count }, (_, i) => startOfDay(Date.now(), -i));

const formatHourAndMinute = (time: number) => formatTime(new Date(time)).slice(0, 5);

/**
 * Formats how long the engine was on as "hours:minutes:seconds". Drops whole days, so only use it for less than a day.
 */
const formatEngineHours = ({ Running = 0, Overspeed = 0, Idle = 0 }) => {
  const [, ...hoursToSeconds] = formatDuration(Running + Overspeed + Idle).split(':');
  return hoursToSeconds.join(':');
};

function findTotalEngineHours(vehicle: Vehicle) {
  const { finalEngineValue } = vehicle.record;
  if (finalEngineValue) return `${finalEngineValue}:00`;
  // Only vehicles added since the server started have no value, so assume that their engine was on for less than a day.
  return formatEngineHours(sumActivities(listActivities(vehicle, 0, Date.now())).durationByStatus);
}
