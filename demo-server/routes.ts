import type { WebSocket } from 'ws';

export type StringFields = Record<string, string>;

/** The parts of a request that its handler gets. */
export interface RequestData<Body> {
  params: StringFields;
  query: StringFields;
  headers: StringFields;
  /** Parsed JSON, or the parts of form data by name, with documents as `File`. */
  body: Body;
}

/** A record with more fields than the type that the screen declares. */
export type WithMoreFields<T> = T & Record<string, unknown>;

/** The type of a request body. If all fields are strings, their names are enough, as in `post<'vin' | 'date'>`. */
type BodyOf<Body> = [Body] extends [string] ? Record<Body, string> : Body;

/** Returns the response: a string is sent as plain text, a `Content` with its own type, and everything else as JSON. */
export type Handler<Body> = (request: RequestData<Body>) => unknown;

/** A response that is neither plain text nor JSON, such as an image. */
export class Content {
  readonly type: string;
  readonly data: string | Buffer;

  constructor(type: string, data: string | Buffer) {
    this.type = type;
    this.data = data;
  }
}

/** Some endpoints of the real servers send JSON with the content type of plain text. This does the same. */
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

/** Adds the routes of one of the simulated servers. `:name` in a path is a parameter. */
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
  /** The server for device commands, alert settings and push notifications. */
  readonly admin = new RouteGroup('/Admin', this.httpRoutes);
  readonly helpdesk = new RouteGroup('/helpdesk', this.httpRoutes);
  readonly portal = new RouteGroup('/portal', this.httpRoutes);
  /** Services of other companies, such as map tiles, address search and the SMS gateway. */
  readonly thirdParty = new RouteGroup('', this.httpRoutes);

  addSocket(path: string, onConnect: (socket: WebSocket) => void) {
    this.socketHandlers.set(path, onConnect);
  }
}
