import { environment } from '@env/environment';

/** The live servers' URLs, so we can switch back from the demo server. `undefined` unless the demo server is in use. */
let liveUrls: typeof environment.serverUrl | undefined;

/** Switches the main server, the command service and the live sockets to the demo server. Other URLs stay the same. */
export function useDemoServer() {
  const { demo } = environment.host;
  // Browsers block plain HTTP requests from pages that were loaded over HTTPS.
  const isSecure = location.protocol !== 'http:';
  const http = isSecure ? 'https' : 'http';
  const ws = isSecure ? 'wss' : 'ws';
  liveUrls ??= { ...environment.serverUrl };
  Object.assign(environment.serverUrl, {
    web: `${http}://${demo}:8081/fleettracking`,
    Admin: `${http}://${demo}:8091/Admin`,
    websocket: `${ws}://${demo}:8091`,
    adminSocket: `${ws}://${demo}:8091`,
  });
}

export function useLiveServers() {
  Object.assign(environment.serverUrl, liveUrls);
  liveUrls = undefined;
}

export const isOnDemoServer = () => !!liveUrls;
