import { edition } from '@env/editions';
import { environment } from '@env/environment';

/** Describes a request. To send it, pass it to a method of `Server` or `ServerActions`. */
export interface Request {
  method: 'GET' | 'POST' | 'PUT' | 'DELETE';
  url: string;
  body?: Body;
}

/**
 * A request body. Objects are sent as JSON, except for `FormData`. Strings are sent as they are, because they already
 * contain JSON.
 */
export type Body = object | string | number;

/**
 * Query parameters, in the order in which they are sent. `null` sends just the key, without "=", as some servers
 * expect. `undefined` sends an empty value.
 */
export type Query = Record<string, string | number | boolean | null | undefined>;

/** Paths that start with a slash go to the main server. For any other server, pass the URL that `serverUrl` returns. */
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

/** Builds a GET request to an external service, given its full URL. */
export const getExternal = (url: string, query?: Query): Request => ({ method: 'GET', url: appendQuery(url, query) });

/** Returns the full URL for a path on any server other than the main one. */
export const serverUrl = (server: Exclude<keyof typeof environment.serverUrl, 'web'>, path: string) =>
  environment.serverUrl[server] + path;

/** Builds a request for a report. The edition determines which server it goes to. */
export const buildReportRequest = (path: string, body: Body) =>
  post(environment.serverUrl[edition().reportServer] + path, body);

/** Encodes values as path segments, e.g. `/a/b`. */
export const toPathSegments = (...values: (string | number)[]) =>
  values.map(value => `/${encodeURIComponent(value)}`).join('');

const buildUrl = (path: string, query?: Query) =>
  appendQuery(path.startsWith('/') ? buildMainServerUrl(path) + path : path, query);

/** Returns the main server's URL. If none is configured, requests go to the app's own host. */
function buildMainServerUrl(path: string) {
  const { web } = environment.serverUrl;
  if (web) return web;
  // Browsers would mistake the first part of a path like "//sensorise/bills" for a host name.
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
