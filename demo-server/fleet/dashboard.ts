import { Random } from '../city/random.ts';
import type { Routes } from '../routes.ts';
import { daysBetween } from '../stamp.ts';
import { isOnDuty, speedLimit } from '../city/traffic.ts';
import type { Vehicle, World } from '../world.ts';

interface Period {
  userId: string;
  /** "yyyy-MM-dd", both included. */
  fromDate: string;
  toDate: string;
}

interface Day {
  /** km/h */
  topSpeed: number;
  km: number;
  running: number;
  idle: number;
  doorOpened: number;
  powerFailures: number;
}

const round = (value: number) => Math.round(value * 10) / 10;
const sum = (values: number[]) => values.reduce((total, value) => total + value, 0);

/** The figures behind the charts of a fleet: what each vehicle did, day by day, and the same each time it is asked. */
export function dashboard({ web }: Routes, world: World) {
  const historyOf = ({ userId, fromDate, toDate }: Period) => {
    const days = daysBetween(fromDate, toDate);
    return world.fleetOfUser(userId).map(vehicle => ({
      vehicle,
      days: days.map(day => dayOf(vehicle, Date.parse(day) / 86_400_000)),
    }));
  };

  web.post<Period & { mode: string }>('/report/gettop5data', ({ body }) => {
    const isOneDay = body.fromDate === body.toDate;
    const figures: Record<string, (days: Day[]) => number> = {
      overSpeed: days => Math.max(...days.map(({ topSpeed }) => (topSpeed > speedLimit ? topSpeed : 0))),
      engineHrs: days => round(sum(days.map(({ running, idle }) => running + idle))),
      odometer: days => Math.round(sum(days.map(({ km }) => km))),
      unUsedAsset: days => round(sum(days.map(unused)) / (isOneDay ? 1 : 24)),
      doorCount: days => sum(days.map(({ doorOpened }) => doorOpened)),
      powerFail: days => sum(days.map(({ powerFailures }) => powerFailures)),
    };
    const ranked = historyOf(body)
      .map(({ vehicle, days }) => [vehicle.record.plateNo, figures[body.mode](days)] as const)
      .filter(([, figure]) => figure > 0)
      .sort(([, a], [, b]) => b - a);
    return Object.fromEntries(ranked.slice(0, 5).map(([plateNo, figure]) => [plateNo, String(figure)]));
  });

  /** Classes that no vehicle is in are left out. */
  web.post<Period & { mode: string }>('/report/ChartSummaryData', ({ body }) => {
    const average = (values: number[]) => sum(values) / values.length;
    const summaries: Record<string, [limits: number[], figure: (days: Day[]) => number]> = {
      odometerSummary: [[0, 40, 80, 120, 160, 200, 240, 280, 320], days => average(days.map(({ km }) => km))],
      speedometerSummary: [[0, 20, 40, 60, 80, 100, 120], days => Math.max(...days.map(({ topSpeed }) => topSpeed))],
      unUsedAssetSummary: [[0, 6, 12, 18, 24], days => average(days.map(unused))],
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
    const history = historyOf(body);
    const hours = (figure: (day: Day) => number, onDuty = true) =>
      round(
        sum(
          history.filter(({ vehicle }) => isOnDuty(vehicle.record) === onDuty).flatMap(({ days }) => days.map(figure)),
        ),
      );
    return {
      Running: hours(({ running }) => running),
      Stop: hours(unused),
      Idle: hours(({ idle }) => idle),
      'No Transmission': hours(() => 24, false),
      Overspeed: hours(({ topSpeed }) => (topSpeed > speedLimit ? 0.4 : 0)),
    };
  });
}

const unused = ({ running, idle }: Day) => 24 - running - idle;

/** Vehicles that are switched off or lost now were so all the time. */
function dayOf({ record }: Vehicle, day: number): Day {
  const random = new Random(Number(record.vin.slice(-7)) + day * 7919);
  const isUsed = isOnDuty(record) && random.chance(0.92);
  const running = isUsed ? random.between(0.5, 9) : 0;
  return {
    topSpeed: isUsed ? Math.round(random.between(28, 84) + (random.chance(0.12) ? 18 : 0)) : 0,
    km: running * random.between(14, 42),
    running,
    idle: isUsed ? random.between(0.2, 3.5) : 0,
    doorOpened: isUsed ? random.whole(0, 12) : 0,
    powerFailures: random.chance(0.06) ? random.whole(1, 3) : 0,
  };
}
