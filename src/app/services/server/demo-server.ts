import { environment } from '@env/environment';

/** The URLs of the live servers, while the demo server is in use. Otherwise `undefined`. */
let liveUrls: typeof environment.serverUrl | undefined;

/** Sends all requests from now on to the demo server. */
export function useDemoServer() {
  const { demo } = environment.host;
  // If the page was loaded with HTTPS, the browser blocks requests that don't use it.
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
