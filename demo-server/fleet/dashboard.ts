import type { VehicleClassSummary } from '@app/components/fleet-charts/fleet-charts';
import { speedLimit } from '../city/traffic.ts';
import type { Routes } from '../routes.ts';
import { listDates, startOfDate, startOfDay } from '../dates.ts';
import type { Vehicle, World } from '../world.ts';
import { sumActivitiesOfDay } from '../world/driving.ts';
import { listDoorOpenings, listPowerFailures } from '../world/incidents.ts';

interface ChartRequest {
  userId: string;
  /** First and last day, as "yyyy-MM-dd". */
  fromDate: string;
  toDate: string;
}

/** What a vehicle did in the period of a chart. */
interface VehicleHistory {
  vehicle: Vehicle;
  periodStart: number;
  periodEnd: number;
  /** The days since the device was installed. There is at least one. */
  days: DayFigures[];
}

/** Durations are in hours. */
interface DayFigures {
  topSpeed: number;
  kilometres: number;
  /** Includes `overspeed`. */
  running: number;
  overspeed: number;
  idle: number;
  /** The rest of the day. Includes `notTransmitting`. */
  unused: number;
  notTransmitting: number;
}

const millisecondsPerHour = 3_600_000;

/** Calculates the charts of a fleet. */
export function addDashboardRoutes({ web }: Routes, world: World) {
  web.post<ChartRequest & { mode: string }>('/report/gettop5data', ({ body }) => {
    const isOneDay = body.fromDate === body.toDate;
    const figureOfMode: Record<string, (history: VehicleHistory) => number> = {
      overSpeed: ({ days }) => Math.max(...days.map(({ topSpeed }) => (topSpeed > speedLimit ? topSpeed : 0))),
      engineHrs: ({ days }) => roundToTenth(sum(days.map(({ running, idle }) => running + idle))),
      odometer: ({ days }) => Math.round(sum(days.map(({ kilometres }) => kilometres))),
      // In hours for one day, in days for a longer period.
      unUsedAsset: ({ days }) => roundToTenth(sum(days.map(({ unused }) => unused)) / (isOneDay ? 1 : 24)),
      doorCount: ({ vehicle, periodStart, periodEnd }) => listDoorOpenings(vehicle, periodStart, periodEnd).length,
      powerFail: ({ vehicle, periodStart, periodEnd }) => listPowerFailures(vehicle, periodStart, periodEnd).length,
    };
    const ranking = collectHistories(world, body)
      .map(history => ({ plateNo: history.vehicle.record.plateNo, figure: figureOfMode[body.mode](history) }))
      .filter(({ figure }) => figure > 0)
      .sort((a, b) => b.figure - a.figure);
    return Object.fromEntries(ranking.slice(0, 5).map(({ plateNo, figure }) => [plateNo, String(figure)]));
  });

  /** Groups the vehicles by ranges, such as "40-80" kilometres a day. Ranges without vehicles are left out. */
  web.post<ChartRequest & { mode: string }>('/report/ChartSummaryData', ({ body }): VehicleClassSummary => {
    const charts: Record<string, { limits: number[]; figureOf: (days: DayFigures[]) => number }> = {
      odometerSummary: {
        limits: [0, 40, 80, 120, 160, 200, 240, 280, 320],
        figureOf: days => average(days.map(({ kilometres }) => kilometres)),
      },
      speedometerSummary: {
        limits: [0, 20, 40, 60, 80, 100, 120],
        figureOf: days => Math.max(...days.map(({ topSpeed }) => topSpeed)),
      },
      unUsedAssetSummary: {
        limits: [0, 6, 12, 18, 24],
        figureOf: days => average(days.map(({ unused }) => unused)),
      },
    };
    const { limits, figureOf } = charts[body.mode];
    const findRange = (figure: number) => {
      const firstLimitAbove = limits.findIndex(limit => limit > figure);
      // The last range includes all higher figures.
      const upper = firstLimitAbove < 0 ? limits.length - 1 : firstLimitAbove;
      return `${limits[upper - 1]}-${limits[upper]}`;
    };

    const vinsByRange: Record<string, string[]> = {};
    for (const { vehicle, days } of collectHistories(world, body)) {
      (vinsByRange[findRange(figureOf(days))] ??= []).push(vehicle.record.vin);
    }
    return Object.fromEntries(
      Object.entries(vinsByRange).map(([range, vins]) => [range, { count: String(vins.length), vehicle: vins.join() }]),
    );
  });

  web.post<ChartRequest>('/report/totalHrsDistribution', ({ body }) => {
    const days = collectHistories(world, body).flatMap(history => history.days);
    const sumHours = (hoursOf: (day: DayFigures) => number) => roundToTenth(sum(days.map(hoursOf)));
    return {
      Running: sumHours(({ running, overspeed }) => running - overspeed),
      Stop: sumHours(({ unused, notTransmitting }) => unused - notTransmitting),
      Idle: sumHours(({ idle }) => idle),
      'No Transmission': sumHours(({ notTransmitting }) => notTransmitting),
      Overspeed: sumHours(({ overspeed }) => overspeed),
    };
  });
}

/** Returns the histories of the user's vehicles, without those that got their device after the period. */
function collectHistories(world: World, { userId, fromDate, toDate }: ChartRequest): VehicleHistory[] {
  const dayStarts = listDates(fromDate, toDate).map(startOfDate);
  const periodStart = dayStarts[0];
  const periodEnd = startOfDay(dayStarts.at(-1)!, 1);
  return world.fleetOfUser(userId).flatMap(vehicle => {
    const installed = Date.parse(vehicle.installedAt);
    const daysWithDevice = dayStarts.filter(dayStart => startOfDay(dayStart, 1) > installed);
    if (!daysWithDevice.length) return [];
    return [
      { vehicle, periodStart, periodEnd, days: daysWithDevice.map(dayStart => calculateDayFigures(vehicle, dayStart)) },
    ];
  });
}

function calculateDayFigures(vehicle: Vehicle, dayStart: number): DayFigures {
  const { metres, topSpeed, time } = sumActivitiesOfDay(vehicle, dayStart);
  const { Running = 0, Overspeed = 0, Idle = 0 } = time;
  const begin = Math.max(dayStart, Date.parse(vehicle.installedAt));
  const end = Math.min(Date.now(), startOfDay(dayStart, 1));
  const elapsed = end - begin;
  const transmitting = sum(Object.values(time)) - (time['No Transmission'] ?? 0);
  return {
    topSpeed,
    kilometres: metres / 1000,
    running: (Running + Overspeed) / millisecondsPerHour,
    overspeed: Overspeed / millisecondsPerHour,
    idle: Idle / millisecondsPerHour,
    unused: (elapsed - Running - Overspeed - Idle) / millisecondsPerHour,
    notTransmitting: (elapsed - transmitting) / millisecondsPerHour,
  };
}

const roundToTenth = (value: number) => Math.round(value * 10) / 10;
const sum = (values: number[]) => values.reduce((total, value) => total + value, 0);
const average = (values: number[]) => sum(values) / values.length;
