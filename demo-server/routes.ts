import type { WebSocket } from 'ws';

export type StringFields = Record<string, string>;

/** The parts of a request that handlers use. */
export interface RequestData<Body> {
  params: StringFields;
  query: StringFields;
  headers: StringFields;
  /** Parsed JSON, plain text, or the fields of a multipart form, with uploaded files as `File` objects. */
  body: Body;
}

/** Lets a response contain more fields than the app's own type declares. */
export type WithMoreFields<T> = T & Record<string, unknown>;

/** The type of a request body. If all fields are strings, listing their names is enough: `post<'vin' | 'date'>`. */
type BodyOf<Body> = [Body] extends [string] ? Record<Body, string> : Body;

/**
 * Handles a request and returns the response. Strings are sent as plain text, `Content` objects with their own content
 * type, and everything else as JSON.
 */
export type Handler<Body> = (request: RequestData<Body>) => unknown;

/** A response with its own content type, such as an image. */
export class Content {
  readonly type: string;
  readonly data: string | Buffer;

  constructor(type: string, data: string | Buffer) {
    this.type = type;
    this.data = data;
  }
}

/**
 * Turns a response into a JSON string, which is then sent as plain text. Some endpoints of the real servers do this.
 */
export const jsonAsPlainText = (response: unknown) => JSON.stringify(response);

/** Thrown by handlers to respond with an error status. */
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

/** Registers routes that share a base path. Paths can contain parameters such as `:name`. */
class RouteGroup {
  private readonly basePath: string;
  private readonly routes: Route[];

  constructor(basePath: string, routes: Route[]) {
    this.basePath = basePath;
    this.routes = routes;
  }

  get(path: string, handler: Handler<undefined>) {
    this.addRoute('GET', path, handler);
  }

  post<Body = undefined>(path: string, handler: Handler<BodyOf<Body>>) {
    this.addRoute('POST', path, handler);
  }

  put<Body = undefined>(path: string, handler: Handler<BodyOf<Body>>) {
    this.addRoute('PUT', path, handler);
  }

  delete<Body = undefined>(path: string, handler: Handler<BodyOf<Body>>) {
    this.addRoute('DELETE', path, handler);
  }

  private addRoute(method: Route['method'], path: string, handler: Handler<never>) {
    this.routes.push({ method, path: this.basePath + path, handler });
  }
}

/** The routes of all simulated servers. Their base paths match the URLs in `public/settings.json`. */
export class Routes {
  readonly httpRoutes: Route[] = [];
  readonly socketHandlers = new Map<string, (socket: WebSocket) => void>();

  /** The main server. */
  readonly web = new RouteGroup('/fleettracking', this.httpRoutes);
  readonly fms = new RouteGroup('/fms', this.httpRoutes);
  /** The server for device commands, device diagnosis, alert settings and push notifications. */
  readonly admin = new RouteGroup('/Admin', this.httpRoutes);
  readonly helpdesk = new RouteGroup('/helpdesk', this.httpRoutes);
  readonly portal = new RouteGroup('/portal', this.httpRoutes);
  /** Third-party services, such as map tiles, address search and the SMS gateway. */
  readonly thirdParty = new RouteGroup('', this.httpRoutes);

  addSocket(path: string, onConnect: (socket: WebSocket) => void) {
    this.socketHandlers.set(path, onConnect);
  }
}
