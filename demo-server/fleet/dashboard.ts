import type { VehiclesByRange } from '@app/components/fleet-charts/fleet-charts';
import { speedLimit } from '../city/traffic.ts';
import type { Routes } from '../routes.ts';
import { listDates, startOfDate, startOfNextDay } from '../dates.ts';
import type { Vehicle, World } from '../world.ts';
import { sumActivitiesOfDay } from '../world/driving.ts';
import { listDoorOpenings, listPowerFailures } from '../world/incidents.ts';

interface ChartRequest {
  userId: string;
  /** Both dates are inclusive, and formatted as "yyyy-MM-dd". */
  fromDate: string;
  toDate: string;
}

/** A vehicle's figures for the period that a chart covers. */
interface VehicleFigures {
  vehicle: Vehicle;
  periodStart: number;
  periodEnd: number;
  /**
   * One entry for each day on which the vehicle already had a device. Never empty, because vehicles without any such
   * days are left out.
   */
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
  /** All the time that was neither `running` nor `idle`. Includes `notTransmitting`. */
  unused: number;
  notTransmitting: number;
}

const millisecondsPerHour = 3_600_000;

/** Endpoints for the fleet charts, except the alert chart. */
export function addDashboardRoutes(routes: Routes, world: World) {
  addRankingRoute(routes, world);
  addVehiclesByRangeRoute(routes, world);
  addHoursRoute(routes, world);
}

/**
 * Returns the top five vehicles for a figure, such as the distance driven. Vehicles with a figure of 0 are left out.
 */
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

/** Counts how many vehicles fall into each range, such as "40-80" kilometres a day. Empty ranges are left out. */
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
      // Count figures at or above the last limit in the last range.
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

/** Adds up how many hours the user's vehicles spent in each status. "Online" and "Towed" count as "Stop". */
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

/**
 * Calculates the figures for each of the user's vehicles. Leaves out vehicles whose device was installed after the
 * period.
 */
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
