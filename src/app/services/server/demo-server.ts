import { environment } from '@env/environment';

/** The URLs of the live servers while the demo server is in use. */
let liveUrls: typeof environment.serverUrl | undefined;

/** Sends all requests from now on to the demo server. */
export function useDemoServer() {
  const { demo } = environment.host;
  // Browsers block requests without HTTPS from pages that were loaded with it.
  const s = location.protocol === 'http:' ? '' : 's';
  liveUrls ??= { ...environment.serverUrl };
  Object.assign(environment.serverUrl, {
    web: `http${s}://${demo}:8081/fleettracking`,
    Admin: `http${s}://${demo}:8091/Admin`,
    websocket: `ws${s}://${demo}:8091`,
    adminSocket: `ws${s}://${demo}:8091`,
  });
}

export function useLiveServers() {
  Object.assign(environment.serverUrl, liveUrls);
  liveUrls = undefined;
}

export const isOnDemoServer = () => !!liveUrls;
