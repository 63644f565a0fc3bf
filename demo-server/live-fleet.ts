import type { WebSocket } from 'ws';
import type { LiveMessage } from '../src/app/services/live-record.ts';
import type { DashboardRequest } from '../src/app/services/login-response.ts';
import type { Routes } from './routes.ts';
import type { Vehicle, World } from './world.ts';

/** The live socket, and the requests that stand in for it. */
export function liveFleet(routes: Routes, world: World) {
  const followers = new Map<WebSocket, string>();

  routes.socket('/livetrack', socket => {
    socket.on('close', () => followers.delete(socket));
    socket.on('message', data => {
      const request: DashboardRequest = JSON.parse(String(data));
      if (request.mode !== 'dashboardData') return;
      followers.set(socket, request.companyID);
      socket.send(JSON.stringify(snapshot(vehiclesOf(request.companyID))));
    });
  });
  routes.socket('/alertsmanagerendpoint', () => undefined);

  world.events.on('report', vehicle => {
    const message = JSON.stringify({ liveDatas: { [vehicle.record.vin]: vehicle.record }, statusCount: null });
    followers.forEach((companyId, socket) => companyId === vehicle.companyId && socket.send(message));
  });

  routes.web.post('/Dashboarddata/dashboard', ({ body }) => snapshot(vehiclesOf(body.companyID)));
  routes.web.post('/Dashboarddata/vehicle', ({ body }) =>
    snapshot(vehiclesOf(body.companyID).filter(({ record }) => record.vin === body.vin)),
  );

  const vehiclesOf = (companyId: string) => world.vehicles.filter(vehicle => vehicle.companyId === companyId);
}

function snapshot(vehicles: Vehicle[]): LiveMessage {
  const statusCount: Record<string, number> = { Total: vehicles.length };
  for (const { record } of vehicles) statusCount[record.status] = (statusCount[record.status] ?? 0) + 1;
  return { liveDatas: Object.fromEntries(vehicles.map(({ record }) => [record.vin, record])), statusCount };
}
