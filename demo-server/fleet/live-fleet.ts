import type { WebSocket } from 'ws';
import { statuses, type LiveMessage } from '../../src/app/services/live/live-record.ts';
import type { DashboardRequest } from '@app/services/session/login-response';
import type { Routes } from '../routes.ts';
import { isReporting, simulateSinceLastReport } from '../city/traffic.ts';
import type { Vehicle, World } from '../world.ts';
import { updateDurations } from '../world/driving.ts';
import { startReporting } from '../world/fleet.ts';

interface Follower {
  companyId: string;
  /** The only vehicle wanted, where it is not all of them. */
  vin: string;
  /** Vehicles on somebody's live track, which report every second. */
  watched: Set<string>;
}

/** The live socket, and the requests that stand in for it. */
export function liveFleet(routes: Routes, world: World) {
  const followers = new Map<WebSocket, Follower>();
  const vehiclesOf = (companyId: string, vin = '') =>
    world.visibleFleet(companyId).filter(({ record }) => !vin || record.vin === vin);

  routes.socket('/livetrack', socket => {
    socket.on('close', () => followers.delete(socket));
    socket.on('message', data => {
      const { mode, companyID, dashboardVin }: DashboardRequest = JSON.parse(String(data));
      if (mode === 'dashboardData') {
        const watched = followers.get(socket)?.watched ?? new Set();
        followers.set(socket, { companyId: companyID, vin: dashboardVin, watched });
        socket.send(JSON.stringify(snapshot(vehiclesOf(companyID, dashboardVin))));
      } else if (mode === 'liveTrackConnect') followers.get(socket)?.watched.add(dashboardVin);
      else followers.get(socket)?.watched.delete(dashboardVin);
    });
  });
  routes.socket('/alertsmanagerendpoint', () => undefined);

  routes.web.post<'companyID'>('/Dashboarddata/dashboard', ({ body }) => snapshot(vehiclesOf(body.companyID)));
  routes.web.post<'companyID' | 'vin'>('/Dashboarddata/vehicle', ({ body }) =>
    snapshot(vehiclesOf(body.companyID, body.vin)),
  );

  world.events.on('fleetChanged', companyId => {
    for (const [socket, follower] of followers)
      if (follower.companyId === companyId) socket.send(JSON.stringify(snapshot(vehiclesOf(companyId, follower.vin))));
  });
  world.events.on('vehicleReported', ({ companyId, record, blocked }) => {
    if (blocked) return;
    const listeners = [...followers].filter(
      ([, follower]) => follower.companyId === companyId && (!follower.vin || follower.vin === record.vin),
    );
    if (!listeners.length) return;
    const message = JSON.stringify({ liveDatas: { [record.vin]: record }, statusCount: null } satisfies LiveMessage);
    listeners.forEach(([socket]) => socket.send(message));
  });

  const turns = new Map<string, number>();
  world.events.on('timePassed', seconds => {
    const watched = new Set([...followers.values()].flatMap(follower => [...follower.watched]));
    for (const vehicle of world.vehicles) vehicle.secondsSinceReport += seconds;
    for (const vehicle of world.vehicles.filter(({ hasNeverReported, secondsSinceReport }) => hasNeverReported && secondsSinceReport >= 20))
      startReporting(world, vehicle);
    const due = new Set(world.vehicles.filter(({ record, secondsSinceReport }) => secondsSinceReport >= 1 && watched.has(record.vin)));
    for (const { id, reportsPerSecond } of world.companies) {
      const fleet = world.fleet(id).filter(({ record }) => isReporting(record));
      const last = turns.get(id) ?? 0;
      const now = last + reportsPerSecond * seconds;
      turns.set(id, now);
      if (fleet.length) for (let turn = Math.floor(last) + 1; turn <= now; turn++) due.add(fleet[turn % fleet.length]);
    }
    for (const vehicle of due) {
      simulateSinceLastReport(vehicle, world.random);
      updateDurations(vehicle);
      world.events.emit('vehicleReported', vehicle);
    }
  });
}

function snapshot(vehicles: Vehicle[]): LiveMessage {
  vehicles.forEach(updateDurations);
  const statusCount: Record<string, number> = { Total: vehicles.length };
  for (const status of statuses) statusCount[status] = 0;
  for (const { record } of vehicles) if (record.status in statusCount) statusCount[record.status]++;
  return { liveDatas: Object.fromEntries(vehicles.map(({ record }) => [record.vin, record])), statusCount };
}
