import { environment } from '@env/environment';

let live: typeof environment.serverUrl | undefined;

/** The next login goes to the demo server. */
export function useDemoServer() {
  const { demo } = environment.host;
  live ??= { ...environment.serverUrl };
  Object.assign(environment.serverUrl, {
    web: `http://${demo}:8081/fleettracking`,
    Admin: `http://${demo}:8091/Admin`,
    websocket: `ws://${demo}:8091`,
    adminSocket: `ws://${demo}:8091`,
  });
}

export function useLiveServers() {
  Object.assign(environment.serverUrl, live);
  live = undefined;
}

export const isOnDemoServer = () => !!live;
