import { environment } from '@env/environment';

let live: typeof environment.serverUrl | undefined;

/** The next login goes to the demo server. */
export function useDemoServer() {
  const { demo } = environment.host;
  // Browsers let only a page that came without HTTPS ask without it.
  const s = location.protocol === 'http:' ? '' : 's';
  live ??= { ...environment.serverUrl };
  Object.assign(environment.serverUrl, {
    web: `http${s}://${demo}:8081/fleettracking`,
    Admin: `http${s}://${demo}:8091/Admin`,
    websocket: `ws${s}://${demo}:8091`,
    adminSocket: `ws${s}://${demo}:8091`,
  });
}

export function useLiveServers() {
  Object.assign(environment.serverUrl, live);
  live = undefined;
}

export const isOnDemoServer = () => !!live;
