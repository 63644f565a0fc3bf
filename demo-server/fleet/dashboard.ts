import type { VehiclesByRange } from '@app/components/fleet-charts/fleet-charts';
import { speedLimit } from '../city/traffic.ts';
import type { Routes } from '../routes.ts';
import { listDates, startOfDate, startOfNextDay } from '../dates.ts';
import type { Vehicle, World } from '../world.ts';
import { sumActivitiesOfDay } from '../world/driving.ts';
import { listDoorOpenings, listPowerFailures } from '../world/incidents.ts';

interface ChartRequest {
  userId: string;
  /** First and last day, as "yyyy-MM-dd". */
  fromDate: string;
  toDate: string;
}

/** The figures of a vehicle for the period of a chart. */
interface VehicleFigures {
  vehicle: Vehicle;
  periodStart: number;
  periodEnd: number;
  /** The days of the period on which the vehicle had a device. There is at least one. */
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
export function addDashboardRoutes(routes: Routes, world: World) {
  addRankingRoute(routes, world);
  addVehiclesByRangeRoute(routes, world);
  addHoursRoute(routes, world);
}

/** Returns the five vehicles with the highest figures. */
function addRankingRoute({ web }: Routes, world: World) {
  web.post<ChartRequest & { mode: string }>('/report/gettop5data', ({ body }) => {
    // The chart shows unused time in hours for a single day, and in days for a longer period.
    const isSingleDay = body.fromDate === body.toDate;
    const hoursPerUnit = isSingleDay ? 1 : 24;
    const figureCalculations: Record<string, (figures: VehicleFigures) => number> = {
      overSpeed: ({ days }) => Math.max(...days.map(({ topSpeed }) => (topSpeed > speedLimit ? topSpeed : 0))),
      engineHrs: ({ days }) => roundToTenth(sum(days.map(({ running, idle }) => running + idle))),
      odometer: ({ days }) => Math.round(sum(days.map(({ kilometres }) => kilometres))),
      unUsedAsset: ({ days }) => roundToTenth(sum(days.map(({ unused }) => unused)) / hoursPerUnit),
      doorCount: ({ vehicle, periodStart, periodEnd }) => listDoorOpenings(vehicle, periodStart, periodEnd).length,
      powerFail: ({ vehicle, periodStart, periodEnd }) => listPowerFailures(vehicle, periodStart, periodEnd).length,
    };
    const calculateFigure = figureCalculations[body.mode];
    const ranking = calculateFleetFigures(world, body)
      .map(figures => ({ plateNo: figures.vehicle.record.plateNo, figure: calculateFigure(figures) }))
      .filter(({ figure }) => figure > 0)
      .sort((a, b) => b.figure - a.figure);
    return Object.fromEntries(ranking.slice(0, 5).map(({ plateNo, figure }) => [plateNo, String(figure)]));
  });
}

/**
 * Counts the vehicles in each range of a figure, such as "40-80" kilometres a day. Leaves out ranges without vehicles.
 */
function addVehiclesByRangeRoute({ web }: Routes, world: World) {
  web.post<ChartRequest & { mode: string }>('/report/ChartSummaryData', ({ body }): VehiclesByRange => {
    const charts: Record<string, { limits: number[]; calculateFigure: (days: DayFigures[]) => number }> = {
      odometerSummary: {
        limits: [0, 40, 80, 120, 160, 200, 240, 280, 320],
        calculateFigure: days => average(days.map(({ kilometres }) => kilometres)),
      },
      speedometerSummary: {
        limits: [0, 20, 40, 60, 80, 100, 120],
        calculateFigure: days => Math.max(...days.map(({ topSpeed }) => topSpeed)),
      },
      unUsedAssetSummary: {
        limits: [0, 6, 12, 18, 24],
        calculateFigure: days => average(days.map(({ unused }) => unused)),
      },
    };
    const { limits, calculateFigure } = charts[body.mode];
    const findRange = (figure: number) => {
      const firstHigherLimit = limits.findIndex(limit => limit > figure);
      // The last range includes all higher figures.
      const upperLimitIndex = firstHigherLimit < 0 ? limits.length - 1 : firstHigherLimit;
      return `${limits[upperLimitIndex - 1]}-${limits[upperLimitIndex]}`;
    };

    const vinsByRange: Record<string, string[]> = {};
    for (const { vehicle, days } of calculateFleetFigures(world, body)) {
      const range = findRange(calculateFigure(days));
      (vinsByRange[range] ??= []).push(vehicle.record.vin);
    }
    return Object.fromEntries(
      Object.entries(vinsByRange).map(([range, vins]) => [range, { count: String(vins.length), vehicle: vins.join() }]),
    );
  });
}

/** Returns how many hours the whole fleet spent in each status. */
function addHoursRoute({ web }: Routes, world: World) {
  web.post<ChartRequest>('/report/totalHrsDistribution', ({ body }) => {
    const days = calculateFleetFigures(world, body).flatMap(({ days }) => days);
    const sumHours = (getHours: (day: DayFigures) => number) => roundToTenth(sum(days.map(getHours)));
    return {
      Running: sumHours(({ running, overspeed }) => running - overspeed),
      Stop: sumHours(({ unused, notTransmitting }) => unused - notTransmitting),
      Idle: sumHours(({ idle }) => idle),
      'No Transmission': sumHours(({ notTransmitting }) => notTransmitting),
      Overspeed: sumHours(({ overspeed }) => overspeed),
    };
  });
}

/** Returns the figures of the user's vehicles, without those that got their device after the period. */
function calculateFleetFigures(world: World, { userId, fromDate, toDate }: ChartRequest): VehicleFigures[] {
  const dayStarts = listDates(fromDate, toDate).map(startOfDate);
  const periodStart = dayStarts[0];
  const periodEnd = startOfNextDay(dayStarts.at(-1)!);
  const allFigures = world.fleetOfUser(userId).map(vehicle => {
    const installationTime = Date.parse(vehicle.installedAt);
    const daysWithDevice = dayStarts.filter(dayStart => startOfNextDay(dayStart) > installationTime);
    const days = daysWithDevice.map(dayStart => calculateDayFigures(vehicle, dayStart));
    return { vehicle, periodStart, periodEnd, days };
  });
  return allFigures.filter(({ days }) => days.length);
}

function calculateDayFigures(vehicle: Vehicle, dayStart: number): DayFigures {
  const { metres, topSpeed, durationByStatus } = sumActivitiesOfDay(vehicle, dayStart);
  const { Running = 0, Overspeed = 0, Idle = 0 } = durationByStatus;
  const begin = Math.max(dayStart, Date.parse(vehicle.installedAt));
  const end = Math.min(Date.now(), startOfNextDay(dayStart));
  const totalTime = end - begin;
  const transmittingTime = sum(Object.values(durationByStatus)) - (durationByStatus['No Transmission'] ?? 0);
  return {
    topSpeed,
    kilometres: metres / 1000,
    running: (Running + Overspeed) / millisecondsPerHour,
    overspeed: Overspeed / millisecondsPerHour,
    idle: Idle / millisecondsPerHour,
    unused: (totalTime - Running - Overspeed - Idle) / millisecondsPerHour,
    notTransmitting: (totalTime - transmittingTime) / millisecondsPerHour,
  };
}

const roundToTenth = (value: number) => Math.round(value * 10) / 10;
const sum = (values: number[]) => values.reduce((total, value) => total + value, 0);
const average = (values: number[]) => sum(values) / values.length;
