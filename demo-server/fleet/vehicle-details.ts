import type { ExecutiveSummary } from '@app/components/executive-summary-card/executive-summary';
import type { ExpiryAnswer } from '@app/fleet/live/gridview-tab/subscription-alert/expiry-notice';
import { Random } from '../city/random.ts';
import { addressAt } from '../city/places.ts';
import { toPosition } from '../city/streets.ts';
import type { Routes } from '../routes.ts';
import { formatDate, daysFromNow, formatDuration, startOfDate, formatDateTime, startOfDay } from '../dates.ts';
import type { Vehicle, World } from '../world.ts';
import { listActivities, sumActivities } from '../world/driving.ts';
import { listAlerts } from '../world/incidents.ts';

/** What the screens about one vehicle tell beside its live state, and the vehicles whose time has run out. */
export function vehicleDetails({ web, fms }: Routes, world: World) {
  /** The same vehicle had the same day each time. */
  const chanceOf = (vin: string) => new Random(Number(vin.slice(-6)) || 1);

  web.get('/device/expiry', ({ query }): ExpiryAnswer => {
    const expired = world.visibleFleet(query.companyId).filter(({ record }) => !record.warrantyExpiry);
    return {
      message: 'Active',
      interval: 24,
      assets: expired.map(({ record }) => ({ plateNo: record.plateNo, expiryDate: record.warrantyExpiryDate })),
    };
  });

  const overallSummary = ({ body }: { body: Record<'vin' | 'fromDate' | 'toDate', string> }) => {
    const vehicle = world.visibleVehicle(body.vin);
    const [from, to] = [startOfDate(body.fromDate), startOfDay(startOfDate(body.toDate), 1)];
    return [(vehicle && summaryOf(vehicle, from, to)) ?? {}];
  };
  web.post('/report/overallSummary', overallSummary);
  fms.post('/report/overallSummary', overallSummary);

  const planned = new Map<string, string>();
  web.get('/site/get/Schedulemaintenance', ({ query: { vin } }) => {
    const random = chanceOf(vin);
    const left = planned.get(vin) ?? (random.chance(0.7) ? String(random.integer(-50, 3000)) : undefined);
    return left ? [{ vin, timeToNextMaintenance: left, maintenanceType: 'PreventiveMaintenance' }] : [];
  });

  web.post<'vin' | 'timeToNextMaintenance'>('/site/add/Schedulemaintenance', ({ body }) => {
    planned.set(body.vin, body.timeToNextMaintenance);
    return { message: 'Added Successfully' };
  });

  web.get('/site/vehicleInfo', ({ query }) => {
    const vehicle = world.vehicle(query.vin);
    if (!vehicle) return {};
    const { record, operator } = vehicle;
    const random = chanceOf(query.vin);
    return {
      plateNo: record.plateNo,
      vin: record.vin,
      kind: record.icon,
      ...(operator && { driver: operator.name, driverPhone: operator.telNo }),
      insuredUntil: formatDate(daysFromNow(random.integer(20, 340))),
      subscribedUntil: record.warrantyExpiryDate,
      speedLimit: 80,
    };
  });
}

/** What a vehicle did in a time, if anything is known of it. */
export function summaryOf(vehicle: Vehicle, from: number, to: number): ExecutiveSummary | undefined {
  const driven = listActivities(vehicle, from, to);
  if (!driven.length) return undefined;
  const { metres, topSpeed, time } = sumActivities(driven);
  const [first, last] = [driven[0], driven.at(-1)!];
  const alertCount: Record<string, number> = {};
  for (const { alertTypes } of listAlerts(vehicle, from, to)) alertCount[alertTypes] = (alertCount[alertTypes] ?? 0) + 1;
  return {
    plateNo: vehicle.record.plateNo,
    begin: formatDateTime(new Date(first.begin)),
    beginLocation: addressAt(toPosition(first.from)),
    end: formatDateTime(new Date(last.end)),
    endLocation: addressAt(toPosition(last.to)),
    maxSpeed: topSpeed,
    odometer: (metres / 1000).toFixed(1),
    runningDuration: formatDuration((time.Running ?? 0) + (time.Overspeed ?? 0)),
    idleDuration: formatDuration(time.Idle ?? 0),
    towedDuration: formatDuration(time.Towed ?? 0),
    stopDuration: formatDuration(time.Stop ?? 0),
    alertCount,
  };
}
