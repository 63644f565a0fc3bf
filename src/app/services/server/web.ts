import { environment } from '@env/environment';

type Query = Record<string, string | number>;

/** An address on the main server. The query keeps its order, and its values may hold anything. */
export const web = (path: string, query?: Query) => address(environment.serverUrl.web, path, query);

export const portal = (path: string, query?: Query) => address(environment.serverUrl.portal, path, query);

function address(server: string, path: string, query: Query = {}) {
  const entries = Object.entries(query).map(([key, value]) => `${key}=${encodeURIComponent(value)}`);
  return server + path + (entries.length ? `?${entries.join('&')}` : '');
}
