import { edition } from '@env/editions';
import { environment } from '@env/environment';

/** Describes a request. It is sent by a method of `Server` or `ServerActions`. */
export interface Request {
  method: 'GET' | 'POST' | 'PUT' | 'DELETE';
  url: string;
  body?: Body;
}

/** The content of a request. An object is sent as JSON, and a string unchanged, because it is JSON text already. */
export type Body = object | string | number;

/** Query parameters, in the order in which they are sent. `null` sends the key without "=", as some servers expect. */
export type Query = Record<string, string | number | boolean | null | undefined>;

/** A path that starts with a slash is on the main server. For other servers, pass the URL that `serverUrl` returns. */
export const get = (path: string, query?: Query): Request => ({ method: 'GET', url: buildUrl(path, query) });

export const post = (path: string, body?: Body, query?: Query): Request => ({
  method: 'POST',
  url: buildUrl(path, query),
  body,
});

export const put = (path: string, body?: Body, query?: Query): Request => ({
  method: 'PUT',
  url: buildUrl(path, query),
  body,
});

export const remove = (path: string, query?: Query, { body }: { body?: Body } = {}): Request => ({
  method: 'DELETE',
  url: buildUrl(path, query),
  body,
});

/** Builds a request to an external service from a complete URL. */
export const getExternal = (url: string, query?: Query): Request => ({ method: 'GET', url: appendQuery(url, query) });

/** Returns the URL of a path on one of the other servers. */
export const serverUrl = (server: Exclude<keyof typeof environment.serverUrl, 'web'>, path: string) =>
  environment.serverUrl[server] + path;

/** Builds a request for a report. One edition has its own report server. */
export const buildReportRequest = (path: string, body: Body) =>
  post(environment.serverUrl[edition().reportServer] + path, body);

/** Encodes values as segments of a path: `/a/b`. */
export const toPathSegments = (...values: (string | number)[]) =>
  values.map(value => `/${encodeURIComponent(value)}`).join('');

const buildUrl = (path: string, query?: Query) =>
  appendQuery(path.startsWith('/') ? buildMainServerUrl(path) + path : path, query);

/** Returns the URL of the main server. Without a configured server, paths are on the app's own host. */
function buildMainServerUrl(path: string) {
  const { web } = environment.serverUrl;
  if (web) return web;
  // The browser would take the first part of a path such as "//sensorise/bills" for a host name.
  return path.startsWith('//') ? location.origin : '';
}

function appendQuery(url: string, query: Query = {}) {
  const parameters = Object.entries(query).map(([key, value]) =>
    value === null ? key : `${key}=${encodeURIComponent(value ?? '')}`,
  );
  if (!parameters.length) return url;
  const separator = url.includes('?') ? '&' : '?';
  return url + separator + parameters.join('&');
}
