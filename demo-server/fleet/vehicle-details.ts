import type { ExecutiveSummary } from '@app/components/executive-summary-card/executive-summary';
import type { ExpiryStatus } from '@app/fleet/live/gridview-tab/subscription-alert/expiry-notice';
import { Random } from '../city/random.ts';
import { addressAt } from '../city/places.ts';
import { toPosition } from '../city/streets.ts';
import { speedLimit } from '../city/traffic.ts';
import type { Routes } from '../routes.ts';
import { formatDate, daysFromNow, startOfDate, formatDateTime, startOfNextDay } from '../dates.ts';
import type { Vehicle, World } from '../world.ts';
import { listActivities, sumActivities } from '../world/driving.ts';
import { listAlerts } from '../world/incidents.ts';
import { formatStatusDurations } from './status-durations.ts';

/** Endpoints for the details of individual vehicles, and for a fleet's expired subscriptions. */
export function addVehicleDetailRoutes({ web, fms }: Routes, world: World) {
  web.get('/device/expiry', ({ query }): ExpiryStatus => {
    const expiredVehicles = world.visibleFleet(query.companyId).filter(({ record }) => !record.warrantyExpiry);
    return {
      message: 'Active',
      interval: 24,
      assets: expiredVehicles.map(({ record }) => ({ plateNo: record.plateNo, expiryDate: record.warrantyExpiryDate })),
    };
  });

  const respondWithSummary = ({ body }: { body: Record<'vin' | 'fromDate' | 'toDate', string> }) => {
    const vehicle = world.visibleVehicle(body.vin);
    if (!vehicle) return [{}];
    const from = startOfDate(body.fromDate);
    const to = startOfNextDay(startOfDate(body.toDate));
    return [buildExecutiveSummary(vehicle, from, to) ?? {}];
  };
  web.post('/report/overallSummary', respondWithSummary);
  fms.post('/report/overallSummary', respondWithSummary);

  /**
   * Hours until the next maintenance, keyed by VIN. Only contains vehicles whose maintenance was scheduled in the app.
   */
  const enteredMaintenanceTimes = new Map<string, string>();
  web.get('/site/get/Schedulemaintenance', ({ query: { vin } }) => {
    const random = createVehicleRandom(vin);
    const initialValue = random.chance(0.7) ? String(random.integer(-50, 3000)) : undefined;
    const timeToNextMaintenance = enteredMaintenanceTimes.get(vin) ?? initialValue;
    return timeToNextMaintenance ? [{ vin, timeToNextMaintenance, maintenanceType: 'PreventiveMaintenance' }] : [];
  });

  web.post<'vin' | 'timeToNextMaintenance'>('/site/add/Schedulemaintenance', ({ body }) => {
    enteredMaintenanceTimes.set(body.vin, body.timeToNextMaintenance);
    return { message: 'Added Successfully' };
  });

  web.get('/site/vehicleInfo', ({ query }) => {
    const vehicle = world.vehicle(query.vin);
    if (!vehicle) return {};
    const { record, operator } = vehicle;
    return {
      plateNo: record.plateNo,
      vin: record.vin,
      kind: record.icon,
      ...(operator && { driver: operator.name, driverPhone: operator.telNo }),
      insuredUntil: formatDate(daysFromNow(createVehicleRandom(query.vin).integer(20, 340))),
      subscribedUntil: record.warrantyExpiryDate,
      speedLimit,
    };
  });
}

/** Derives the seed from the VIN so that a vehicle gets the same random values on every request. */
const createVehicleRandom = (vin: string) => new Random(Number(vin.slice(-6)) || 1);

/** Summarizes what a vehicle did in a given period. Returns `undefined` if there's no data for that period. */
export function buildExecutiveSummary(vehicle: Vehicle, from: number, to: number): ExecutiveSummary | undefined {
  const activities = listActivities(vehicle, from, to);
  if (!activities.length) return undefined;
  const firstActivity = activities[0];
  const lastActivity = activities.at(-1)!;
  const { metres, topSpeed, durationByStatus } = sumActivities(activities);
  const { running, idle, towed, stop } = formatStatusDurations(durationByStatus);
  const alertCount: Record<string, number> = {};
  for (const { alertTypes: type } of listAlerts(vehicle, from, to)) alertCount[type] = (alertCount[type] ?? 0) + 1;
  return {
    plateNo: vehicle.record.plateNo,
    begin: formatDateTime(new Date(firstActivity.begin)),
    beginLocation: addressAt(toPosition(firstActivity.from)),
    end: formatDateTime(new Date(lastActivity.end)),
    endLocation: addressAt(toPosition(lastActivity.to)),
    maxSpeed: topSpeed,
    odometer: (metres / 1000).toFixed(1),
    runningDuration: running,
    idleDuration: idle,
    towedDuration: towed,
    stopDuration: stop,
    alertCount,
  };
}
