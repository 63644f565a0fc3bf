import type { WebSocket } from 'ws';
import { statuses, type LiveMessage } from '../../src/app/services/live/live-record.ts';
import type { DashboardRequest } from '@app/services/session/login-response';
import type { Routes } from '../routes.ts';
import { isReporting, simulateSinceLastReport } from '../city/traffic.ts';
import type { Company, Vehicle, World } from '../world.ts';
import { updateDurations } from '../world/driving.ts';
import { startReporting } from '../world/fleet.ts';

/** What the client at the other end of a socket wants to receive. */
interface Subscription {
  companyId: string;
  /** The only vehicle to send, or an empty string for the whole fleet. */
  vin: string;
  /** Vehicles on the client's live track page, which report every second. */
  trackedVins: Set<string>;
}

/** Sends live vehicle data through a socket, and as a response to requests that the app uses while the socket is silent. */
export function liveFleet(routes: Routes, world: World) {
  const subscriptions = new Map<WebSocket, Subscription>();
  const findVehicles = (companyId: string, vin = '') =>
    world.visibleFleet(companyId).filter(({ record }) => !vin || record.vin === vin);

  routes.socket('/livetrack', socket => {
    socket.on('close', () => subscriptions.delete(socket));
    socket.on('message', data => {
      const { mode, companyID: companyId, dashboardVin: vin }: DashboardRequest = JSON.parse(String(data));
      const trackedVins = subscriptions.get(socket)?.trackedVins;
      if (mode === 'dashboardData') {
        subscriptions.set(socket, { companyId, vin, trackedVins: trackedVins ?? new Set() });
        socket.send(JSON.stringify(buildSnapshot(findVehicles(companyId, vin))));
      } else if (mode === 'liveTrackConnect') {
        trackedVins?.add(vin);
      } else {
        trackedVins?.delete(vin);
      }
    });
  });
  // Accepts connections, but sends nothing.
  routes.socket('/alertsmanagerendpoint', () => undefined);

  routes.web.post<'companyID'>('/Dashboarddata/dashboard', ({ body }) => buildSnapshot(findVehicles(body.companyID)));
  routes.web.post<'companyID' | 'vin'>('/Dashboarddata/vehicle', ({ body }) =>
    buildSnapshot(findVehicles(body.companyID, body.vin)),
  );

  world.events.on('fleetChanged', companyId => {
    for (const [socket, subscription] of subscriptions) {
      if (subscription.companyId !== companyId) continue;
      socket.send(JSON.stringify(buildSnapshot(findVehicles(companyId, subscription.vin))));
    }
  });

  world.events.on('vehicleChanged', ({ companyId, record, blocked }) => {
    if (blocked) return;
    const includesVehicle = (subscription: Subscription) =>
      subscription.companyId === companyId && (!subscription.vin || subscription.vin === record.vin);
    const receivers = [...subscriptions].filter(([, subscription]) => includesVehicle(subscription));
    if (!receivers.length) return;
    const message = JSON.stringify({ liveDatas: { [record.vin]: record }, statusCount: null } satisfies LiveMessage);
    for (const [socket] of receivers) socket.send(message);
  });

  const findTrackedVehicles = () => {
    const trackedVins = new Set([...subscriptions.values()].flatMap(subscription => [...subscription.trackedVins]));
    return world.vehicles.filter(
      ({ record, secondsSinceReport }) => secondsSinceReport >= 1 && trackedVins.has(record.vin),
    );
  };

  /** How many reports each company's fleet should have sent so far. A fraction is a report that is not due yet. */
  const reportCounts = new Map<string, number>();
  /** Selects as many vehicles as have to report now to reach `reportsPerSecond`. The vehicles of a fleet take turns. */
  const selectNextReporters = ({ id, reportsPerSecond }: Company, seconds: number) => {
    const previousCount = reportCounts.get(id) ?? 0;
    const count = previousCount + reportsPerSecond * seconds;
    reportCounts.set(id, count);
    const fleet = world.fleet(id).filter(({ record }) => isReporting(record));
    const nextReporters: Vehicle[] = [];
    if (!fleet.length) return nextReporters;
    for (let report = Math.floor(previousCount) + 1; report <= count; report++) {
      nextReporters.push(fleet[report % fleet.length]);
    }
    return nextReporters;
  };

  world.events.on('timePassed', seconds => {
    for (const vehicle of world.vehicles) vehicle.secondsSinceReport += seconds;
    // A new device sends its first report 20 seconds after it was installed.
    const startingVehicles = world.vehicles.filter(
      ({ hasNeverReported, secondsSinceReport }) => hasNeverReported && secondsSinceReport >= 20,
    );
    for (const vehicle of startingVehicles) startReporting(world, vehicle);

    const reportingVehicles = new Set([
      ...findTrackedVehicles(),
      ...world.companies.flatMap(company => selectNextReporters(company, seconds)),
    ]);
    for (const vehicle of reportingVehicles) {
      simulateSinceLastReport(vehicle, world.random);
      updateDurations(vehicle);
      world.events.emit('vehicleChanged', vehicle);
    }
  });
}

/** Builds the message with all vehicles and the number of vehicles in each status. */
function buildSnapshot(vehicles: Vehicle[]): LiveMessage {
  vehicles.forEach(updateDurations);
  const statusCount: Record<string, number> = { Total: vehicles.length };
  for (const status of statuses) statusCount[status] = 0;
  for (const { record } of vehicles) if (record.status in statusCount) statusCount[record.status]++;
  return { liveDatas: Object.fromEntries(vehicles.map(({ record }) => [record.vin, record])), statusCount };
}
