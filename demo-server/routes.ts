import type { WebSocket } from 'ws';

export type StringFields = Record<string, string>;

export interface RequestData<Body> {
  params: StringFields;
  query: StringFields;
  headers: StringFields;
  /** Parsed JSON, or the parts of form data by name, where documents are of type `File`. */
  body: Body;
}

/** What a screen reads of a record that has more to it. */
export type WithMoreFields<T> = T & Record<string, unknown>;

/** The type of a body, or just the names of its texts: `post<'vin' | 'date'>`. */
type BodyOf<Body> = [Body] extends [string] ? Record<Body, string> : Body;

/**
 * A text is sent as it is, everything else as JSON: the app expects plain text or JSON text in many places.
 */
export type Handler<Body> = (asked: RequestData<Body>) => unknown;

/** A reply that is neither text nor JSON, such as a picture. */
export class Content {
  readonly type: string;
  readonly data: string | Buffer;

  constructor(type: string, data: string | Buffer) {
    this.type = type;
    this.data = data;
  }
}

/** Thrown by a handler that refuses with a status of its own. */
export class HttpError extends Error {
  readonly status: number;

  constructor(status: number, text = '') {
    super(text);
    this.status = status;
  }
}

interface Route {
  method: 'GET' | 'POST' | 'PUT' | 'DELETE';
  path: string;
  handler: Handler<never>;
}

/** One of the outside servers. `:name` in a path is a parameter. */
class RouteGroup {
  private readonly base: string;
  private readonly list: Route[];

  constructor(base: string, list: Route[]) {
    this.base = base;
    this.list = list;
  }

  get(path: string, handler: Handler<undefined>) {
    this.add('GET', path, handler);
  }

  post<Body = undefined>(path: string, handler: Handler<BodyOf<Body>>) {
    this.add('POST', path, handler);
  }

  put<Body = undefined>(path: string, handler: Handler<BodyOf<Body>>) {
    this.add('PUT', path, handler);
  }

  delete<Body = undefined>(path: string, handler: Handler<BodyOf<Body>>) {
    this.add('DELETE', path, handler);
  }

  private add(method: Route['method'], path: string, handler: Handler<never>) {
    this.list.push({ method, path: this.base + path, handler });
  }
}

/** What the areas answer, by outside server; the addresses are those of `public/settings.json`. */
export class Routes {
  readonly list: Route[] = [];
  readonly sockets = new Map<string, (socket: WebSocket) => void>();

  /** The main server. */
  readonly web = new RouteGroup('/fleettracking', this.list);
  readonly fms = new RouteGroup('/fms', this.list);
  /** The command service. */
  readonly admin = new RouteGroup('/Admin', this.list);
  readonly helpdesk = new RouteGroup('/helpdesk', this.list);
  readonly portal = new RouteGroup('/portal', this.list);
  /** Everything that is no server of the system: tiles, places, the SMS gateway. */
  readonly thirdParty = new RouteGroup('', this.list);

  socket(path: string, connected: (socket: WebSocket) => void) {
    this.sockets.set(path, connected);
  }
}
