import { edition } from '@env/editions';
import { environment } from '@env/environment';

/** A request as a value. Nothing is sent before `Server` or `Answers` is told what to expect of it. */
export interface Request {
  method: 'GET' | 'POST' | 'PUT' | 'DELETE';
  url: string;
  body?: Body;
}

/** A text is taken for JSON that the caller has written already. */
export type Body = object | string | number;

/** Keeps its order. Values may hold anything; a key with `null` stands alone, as some servers read it. */
export type Query = Record<string, string | number | boolean | null | undefined>;

/** Paths are on the main server, unless they come from `onServer`. */
export const get = (path: string, query?: Query): Request => ({ method: 'GET', url: address(path, query) });

export const post = (path: string, body?: Body, query?: Query): Request => ({
  method: 'POST',
  url: address(path, query),
  body,
});

export const put = (path: string, body?: Body, query?: Query): Request => ({
  method: 'PUT',
  url: address(path, query),
  body,
});

export const remove = (path: string, query?: Query, body?: Body): Request => ({
  method: 'DELETE',
  url: address(path, query),
  body,
});

/** A service that is not ours, by its whole address. */
export const getExternal = (url: string, query?: Query): Request => ({ method: 'GET', url: withQuery(url, query) });

/** The address of a path on one of the other servers. */
export const serverUrl = (server: Exclude<keyof typeof environment.serverUrl, 'web'>, path: string) =>
  environment.serverUrl[server] + path;

/** One edition has a report server of its own. */
export const reportRequest = (path: string, body: Body) =>
  post(environment.serverUrl[edition().reportServer] + path, body);

/** Values that stand in the path itself. */
export const pathSegments = (...values: (string | number)[]) =>
  values.map(value => `/${encodeURIComponent(value)}`).join('');

const address = (path: string, query?: Query) => withQuery(path.startsWith('/') ? hostFor(path) + path : path, query);

/** After nothing at all, two slashes would name another host. */
const hostFor = (path: string) => environment.serverUrl.web || (path.startsWith('//') ? location.origin : '');

function withQuery(base: string, query: Query = {}) {
  const entries = Object.entries(query).map(([key, value]) =>
    value === null ? key : `${key}=${encodeURIComponent(value ?? '')}`,
  );
  return entries.length ? `${base}${base.includes('?') ? '&' : '?'}${entries.join('&')}` : base;
}
