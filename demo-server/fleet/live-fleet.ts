import type { WebSocket } from 'ws';
import { statuses, type LiveMessage } from '../../src/app/services/live/live-record.ts';
import type { DashboardRequest } from '@app/services/session/login-response';
import type { Routes } from '../routes.ts';
import { isReporting, simulateNextReport } from '../city/traffic.ts';
import type { Company, Vehicle, World } from '../world.ts';
import { updateDurations } from '../world/driving.ts';
import { startReporting } from '../world/fleet.ts';

/** The vehicles that a client has subscribed to through its socket. */
interface Subscription {
  companyId: string;
  userId: string;
  /** VIN of the only vehicle that the client wants data for, or an empty string for the whole fleet. */
  dashboardVin: string;
  /** The vehicles that the client is live-tracking. We update them every second. */
  trackedVins: Set<string>;
}

/**
 * Streams live vehicle data through a socket. The other endpoints return the same data for polling, e.g. while the
 * socket is silent.
 */
export function addLiveFleetRoutes(routes: Routes, world: World) {
  const subscriptions = new Map<WebSocket, Subscription>();
  addLiveTrackSocket(routes, world, subscriptions);
  // The app ignores messages from this socket, so we only accept the connection.
  routes.addSocket('/alertsmanagerendpoint', () => undefined);
  startSendingChanges(world, subscriptions);
  startSimulatingReports(world, subscriptions);

  routes.web.post<'companyID' | 'emailId'>('/Dashboarddata/dashboard', ({ body }) =>
    buildSnapshot(findVehicles(world, { companyId: body.companyID, userId: body.emailId, dashboardVin: '' })),
  );
  routes.web.post<'companyID' | 'emailId' | 'vin'>('/Dashboarddata/vehicle', ({ body }) =>
    buildSnapshot(findVehicles(world, { companyId: body.companyID, userId: body.emailId, dashboardVin: body.vin })),
  );
}

/** Returns the vehicles that the user can see. If `dashboardVin` is set, returns only that vehicle. */
const findVehicles = (world: World, { companyId, userId, dashboardVin }: Omit<Subscription, 'trackedVins'>) =>
  world.visibleFleet(companyId, userId).filter(({ record }) => !dashboardVin || record.vin === dashboardVin);

/** Adds the socket through which clients subscribe to live vehicle data. */
function addLiveTrackSocket(routes: Routes, world: World, subscriptions: Map<WebSocket, Subscription>) {
  routes.addSocket('/livetrack', socket => {
    socket.on('close', () => subscriptions.delete(socket));
    socket.on('message', data => {
      const request: DashboardRequest = JSON.parse(String(data));
      const { mode, companyID: companyId, emailId: userId, dashboardVin } = request;
      const trackedVins = subscriptions.get(socket)?.trackedVins;
      if (mode === 'dashboardData') {
        const subscription = { companyId, userId, dashboardVin, trackedVins: trackedVins ?? new Set<string>() };
        subscriptions.set(socket, subscription);
        socket.send(JSON.stringify(buildSnapshot(findVehicles(world, subscription))));
      } else if (mode === 'liveTrackConnect') {
        trackedVins?.add(dashboardVin);
      } else {
        trackedVins?.delete(dashboardVin);
      }
    });
  });
}

/** Starts notifying clients about changes to their fleet and its vehicles. */
function startSendingChanges(world: World, subscriptions: Map<WebSocket, Subscription>) {
  world.events.on('fleetChanged', companyId => {
    for (const [socket, subscription] of subscriptions) {
      if (subscription.companyId !== companyId) continue;
      socket.send(JSON.stringify(buildSnapshot(findVehicles(world, subscription))));
    }
  });

  world.events.on('vehicleChanged', vehicle => {
    const { companyId, record } = vehicle;
    const includesVehicle = (subscription: Subscription) =>
      subscription.companyId === companyId &&
      (!subscription.dashboardVin || subscription.dashboardVin === record.vin) &&
      world.isVisible(vehicle, subscription.userId);
    const receivers = [...subscriptions].filter(([, subscription]) => includesVehicle(subscription));
    if (!receivers.length) return;
    const message = JSON.stringify({ liveDatas: { [record.vin]: record }, statusCount: null } satisfies LiveMessage);
    for (const [socket] of receivers) socket.send(message);
  });
}

/** How long a newly installed device takes to send its first report, in seconds. */
const secondsUntilFirstReport = 20;

/** Makes vehicles drive and send reports as time passes. */
function startSimulatingReports(world: World, subscriptions: Map<WebSocket, Subscription>) {
  /** Tracked vehicles are updated every second, so this returns the ones whose last update is at least a second old. */
  const findDueTrackedVehicles = () => {
    const trackedVins = new Set([...subscriptions.values()].flatMap(subscription => [...subscription.trackedVins]));
    return world.vehicles.filter(
      ({ record, secondsSinceReport }) => secondsSinceReport >= 1 && trackedVins.has(record.vin),
    );
  };

  /**
   * How many reports each company's fleet should have sent so far. Includes fractions, so that low rates add up over
   * time.
   */
  const reportTotals = new Map<string, number>();
  /** Returns the sequence numbers of the reports that have become due since the last call, e.g. `[7, 8]`. */
  const listDueReportNumbers = ({ id, reportsPerSecond }: Company, seconds: number) => {
    const previousTotal = reportTotals.get(id) ?? 0;
    const newTotal = previousTotal + reportsPerSecond * seconds;
    reportTotals.set(id, newTotal);
    const firstReportNumber = Math.floor(previousTotal) + 1;
    const dueReportCount = Math.floor(newTotal) - Math.floor(previousTotal);
    return Array.from({ length: dueReportCount }, (_, i) => firstReportNumber + i);
  };
  /** Picks the vehicles that have to send a report now. The vehicles in a fleet take turns. */
  const selectNextReporters = (company: Company, seconds: number) => {
    const reportNumbers = listDueReportNumbers(company, seconds);
    const reportingFleet = world.fleet(company.id).filter(({ record }) => isReporting(record));
    if (!reportingFleet.length) return [];
    return reportNumbers.map(reportNumber => reportingFleet[reportNumber % reportingFleet.length]);
  };

  world.events.on('timePassed', seconds => {
    for (const vehicle of world.vehicles) vehicle.secondsSinceReport += seconds;
    startNewVehicles(world);
    const nextReporters = new Set([
      ...findDueTrackedVehicles(),
      ...world.companies.flatMap(company => selectNextReporters(company, seconds)),
    ]);
    for (const vehicle of nextReporters) {
      simulateNextReport(vehicle, world.random);
      updateDurations(vehicle);
      world.events.emit('vehicleChanged', vehicle);
    }
  });
}

/** Makes new vehicles send their first report once `secondsUntilFirstReport` have passed since the installation. */
function startNewVehicles(world: World) {
  const newVehicles = world.vehicles.filter(({ hasNeverReported }) => hasNeverReported);
  for (const vehicle of newVehicles) {
    if (vehicle.secondsSinceReport >= secondsUntilFirstReport) startReporting(world, vehicle);
  }
}

/** Builds a message with the live records of these vehicles, and how many of them are in each status. */
function buildSnapshot(vehicles: Vehicle[]): LiveMessage {
  vehicles.forEach(updateDurations);
  const statusCount: Record<string, number> = { Total: vehicles.length };
  for (const status of statuses) {
    statusCount[status] = vehicles.filter(({ record }) => record.status === status).length;
  }
  return { liveDatas: Object.fromEntries(vehicles.map(({ record }) => [record.vin, record])), statusCount };
}
