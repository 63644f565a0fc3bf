import type { Summary } from '@app/components/fleet-charts/fleet-charts';
import { speedLimit } from '../city/traffic.ts';
import type { Routes } from '../routes.ts';
import { listDates, startOfDate, startOfDay } from '../dates.ts';
import type { Vehicle, World } from '../world.ts';
import { sumActivitiesOfDay } from '../world/driving.ts';
import { listDoorOpenings, listPowerFailures } from '../world/incidents.ts';

interface Period {
  userId: string;
  /** "yyyy-MM-dd", both included. */
  fromDate: string;
  toDate: string;
}

const hour = 3_600_000;
const round = (value: number) => Math.round(value * 10) / 10;
const sum = (values: number[]) => values.reduce((total, value) => total + value, 0);
const average = (values: number[]) => sum(values) / values.length;

/** The figures behind the charts of a fleet. */
export function dashboard({ web }: Routes, world: World) {
  const historyOf = ({ userId, fromDate, toDate }: Period) => {
    const days = listDates(fromDate, toDate).map(startOfDate);
    return world.fleetOfUser(userId).flatMap(vehicle => {
      const [fitted, end] = [Date.parse(vehicle.installedAt), startOfDay(days.at(-1)!, 1)];
      const own = days.filter(day => startOfDay(day, 1) > fitted);
      return own.length ? [{ vehicle, begin: days[0], end, days: own.map(day => dayOf(vehicle, day)) }] : [];
    });
  };
  type History = ReturnType<typeof historyOf>[number];

  web.post<Period & { mode: string }>('/report/gettop5data', ({ body }) => {
    const isOneDay = body.fromDate === body.toDate;
    const figures: Record<string, (history: History) => number> = {
      overSpeed: ({ days }) => Math.max(...days.map(({ topSpeed }) => (topSpeed > speedLimit ? topSpeed : 0))),
      engineHrs: ({ days }) => round(sum(days.map(({ running, idle }) => running + idle))),
      odometer: ({ days }) => Math.round(sum(days.map(({ km }) => km))),
      unUsedAsset: ({ days }) => round(sum(days.map(({ unused }) => unused)) / (isOneDay ? 1 : 24)),
      doorCount: ({ vehicle, begin, end }) => listDoorOpenings(vehicle, begin, end).length,
      powerFail: ({ vehicle, begin, end }) => listPowerFailures(vehicle, begin, end).length,
    };
    const ranked = historyOf(body)
      .map(history => [history.vehicle.record.plateNo, figures[body.mode](history)] as const)
      .filter(([, figure]) => figure > 0)
      .sort(([, a], [, b]) => b - a);
    return Object.fromEntries(ranked.slice(0, 5).map(([plateNo, figure]) => [plateNo, String(figure)]));
  });

  /** Classes that no vehicle is in are left out. */
  web.post<Period & { mode: string }>('/report/ChartSummaryData', ({ body }): Summary => {
    const summaries: Record<string, [limits: number[], figure: (days: Day[]) => number]> = {
      odometerSummary: [[0, 40, 80, 120, 160, 200, 240, 280, 320], days => average(days.map(({ km }) => km))],
      speedometerSummary: [[0, 20, 40, 60, 80, 100, 120], days => Math.max(...days.map(({ topSpeed }) => topSpeed))],
      unUsedAssetSummary: [[0, 6, 12, 18, 24], days => average(days.map(({ unused }) => unused))],
    };
    const [limits, figure] = summaries[body.mode];
    const classes: Record<string, string[]> = {};
    for (const { vehicle, days } of historyOf(body)) {
      const above = limits.findIndex(limit => limit > figure(days));
      const at = above < 0 ? limits.length - 1 : above;
      (classes[`${limits[at - 1]}-${limits[at]}`] ??= []).push(vehicle.record.vin);
    }
    return Object.fromEntries(
      Object.entries(classes).map(([name, vins]) => [name, { count: String(vins.length), vehicle: vins.join() }]),
    );
  });

  web.post<Period>('/report/totalHrsDistribution', ({ body }) => {
    const days = historyOf(body).flatMap(history => history.days);
    const hours = (figure: (day: Day) => number) => round(sum(days.map(figure)));
    return {
      Running: hours(({ running, overspeed }) => running - overspeed),
      Stop: hours(({ unused, silent }) => unused - silent),
      Idle: hours(({ idle }) => idle),
      'No Transmission': hours(({ silent }) => silent),
      Overspeed: hours(({ overspeed }) => overspeed),
    };
  });
}

type Day = ReturnType<typeof dayOf>;

/** Times are hours. A vehicle that tells nothing counts as unused. */
function dayOf(vehicle: Vehicle, day: number) {
  const { metres, topSpeed, time } = sumActivitiesOfDay(vehicle, day);
  const { Running = 0, Overspeed = 0, Idle = 0 } = time;
  const passed = Math.min(Date.now(), startOfDay(day, 1)) - Math.max(day, Date.parse(vehicle.installedAt));
  const told = sum(Object.values(time)) - (time['No Transmission'] ?? 0);
  return {
    topSpeed,
    km: metres / 1000,
    running: (Running + Overspeed) / hour,
    overspeed: Overspeed / hour,
    idle: Idle / hour,
    unused: (passed - Running - Overspeed - Idle) / hour,
    silent: (passed - told) / hour,
  };
}
