import { existsSync, readFileSync } from 'node:fs';
import type { AddressInfo } from 'node:net';
import { resolve } from 'node:path';
import { setTimeout as sleep } from 'node:timers/promises';
import websocket from '@fastify/websocket';
import fastify, { type FastifyInstance, type FastifyRequest } from 'fastify';
import { areas } from './areas.ts';
import { serveBuiltApp } from './built-app.ts';
import { createControl, type Control, type Demo } from './control.ts';
import { parseBody, sendResponse } from './http.ts';
import { HttpError, Routes, type Handler, type RequestData } from './routes.ts';
import { createWorld } from './world/create-world.ts';

const projectFolder = resolve(import.meta.dirname, '..');

/** The app's credential. Must match `credential.live` in `public/settings.json`. */
const credential = 'Basic ZGVtbzpkZW1v';

interface Options {
  /** Defaults to any free port. */
  port?: number;
  /**
   * Whether vehicles drive and report in real time from the start. Otherwise, they wait until you call `passTime` or
   * `runClock`.
   */
  isClockRunning?: boolean;
  log?: (line: string) => void;
}

/**
 * Starts a demo server with its own simulated data. Use the returned `demo` to control it, e.g. to simulate failures.
 */
export async function startServer({
  port: requestedPort = 0,
  isClockRunning: startsClock = false,
  log = console.warn,
}: Options = {}) {
  const server = fastify({
    bodyLimit: 2 ** 26,
    forceCloseConnections: true,
    // Raise Fastify's limit, since some requests pass an entire message as a single path segment.
    routerOptions: { maxParamLength: 2 ** 14 },
  });
  let simulation = createSimulation();
  let isClockRunning = startsClock;

  const closeSockets = () => server.websocketServer.clients.forEach(socket => socket.terminate());
  const control = createControl({
    restart() {
      closeSockets();
      simulation = createSimulation();
      isClockRunning = startsClock;
    },
    world: () => simulation.world,
    closeSockets,
    sendToSockets: message => server.websocketServer.clients.forEach(socket => socket.send(JSON.stringify(message))),
    setClockRunning: isRunning => (isClockRunning = isRunning),
  });

  await server.register(websocket);
  server.removeAllContentTypeParsers();
  server.addContentTypeParser('*', { parseAs: 'buffer' }, (request: FastifyRequest, body: Buffer) =>
    parseBody(request.headers['content-type'], body),
  );
  allowOtherOrigins(server);
  interceptRequests(server, control);
  handleErrors(server, log);

  addSimulatedRoutes(server, () => simulation);
  addOperationRoute(server, control.operations);
  addSettingsRoute(server, control);
  const appFolder = resolve(projectFolder, process.env['DIST'] ?? 'dist');
  if (existsSync(appFolder)) await serveBuiltApp(server, appFolder);

  const clock = setInterval(() => {
    if (isClockRunning) simulation.world.events.emit('timePassed', 0.25);
  }, 250);
  server.addHook('onClose', async () => clearInterval(clock));

  await server.listen({ port: requestedPort, host: 'localhost' });
  const { port } = server.server.address() as AddressInfo;
  return {
    address: `http://localhost:${port}`,
    demo: control.operations,
    world: () => simulation.world,
    close: () => server.close(),
  };
}

/** Creates a fresh world, along with the routes that read and change it. */
function createSimulation() {
  const world = createWorld();
  const routes = new Routes();
  for (const addRoutes of areas) addRoutes(routes, world);
  const handlers = new Map<string, Handler<never>>(
    routes.httpRoutes.map(({ method, path, handler }) => [`${method} ${path}`, handler]),
  );
  return { world, routes, handlers };
}

type Simulation = ReturnType<typeof createSimulation>;

/** Enables CORS, because the app may run on another port or as a phone app. */
function allowOtherOrigins(server: FastifyInstance) {
  server.addHook('onRequest', async (request, reply) => {
    reply.header('access-control-allow-origin', '*');
    if (request.method !== 'OPTIONS') return;
    return reply
      .code(204)
      .header('access-control-allow-methods', 'GET, POST, PUT, DELETE')
      .header('access-control-allow-headers', 'Authorization, Content-Type, responseType')
      .send();
  });
}

/**
 * Checks credentials, records requests for the tests to inspect, and applies any response overrides. Requests to
 * `/demo/` skip all of this.
 */
function interceptRequests(server: FastifyInstance, control: Control) {
  server.addHook('preHandler', async (request, reply) => {
    const path = decodeURI(request.url.split('?')[0]);
    if (path.startsWith('/demo/')) return;
    if (needsCredential(request) && request.headers.authorization !== credential) return reply.code(401).send();
    control.recordRequest({ method: request.method, path, query: request.query, body: request.body });

    const override = control.useOverrides(path);
    if (override.delay) await sleep(override.delay);
    if (request.ws && control.refusesSockets()) return reply.code(503).send();
    if (override.status) return sendResponse(reply.code(override.status), override.body);
  });
}

/**
 * Whether to reject a request that lacks the app's credential. Browsers can't attach it to links, images or WebSockets,
 * and the app leaves it out of DELETE requests. The app does send it with form data, but we don't check it there.
 */
function needsCredential({ url, method, headers, ws: isSocket }: FastifyRequest) {
  const isForAppServer = /^\/(fleettracking|fms|Admin)\//.test(url);
  const isFromScript = (headers['sec-fetch-dest'] ?? 'empty') === 'empty';
  const isFormData = headers['content-type']?.startsWith('multipart/');
  return isForAppServer && isFromScript && method !== 'DELETE' && !isFormData && !isSocket;
}

function handleErrors(server: FastifyInstance, log: (line: string) => void) {
  server.setNotFoundHandler((request, reply) => {
    log(`No endpoint for ${request.method} ${request.url}`);
    return reply.code(404).send();
  });
  server.setErrorHandler((error: Error, request, reply) => {
    if (error instanceof HttpError) return sendResponse(reply.code(error.status), error.message);
    log(`${request.method} ${request.url} failed: ${error.stack}`);
    return reply.code(500).send();
  });
}

function addSimulatedRoutes(server: FastifyInstance, getCurrentSimulation: () => Simulation) {
  const { httpRoutes, socketHandlers } = getCurrentSimulation().routes;
  // Fastify can't replace routes once it's running, so each route looks up its current handler on every request.
  // `reset` creates new handlers.
  for (const { method, path } of httpRoutes) {
    server.route({
      method,
      url: path,
      handler: async (request, reply) => {
        const handler = getCurrentSimulation().handlers.get(`${method} ${path}`)!;
        return sendResponse(reply, await handler(request as unknown as RequestData<never>));
      },
    });
  }
  for (const path of socketHandlers.keys()) {
    server.get(path, { websocket: true }, socket => getCurrentSimulation().routes.socketHandlers.get(path)!(socket));
  }
}

/** Exposes the demo operations over HTTP, e.g. `POST /demo/reset`. Arguments are sent as a JSON array. */
function addOperationRoute(server: FastifyInstance, operations: Demo) {
  server.post<{ Params: { operation: string }; Body: unknown }>('/demo/:operation', ({ params, body }, reply) => {
    const { operation: name } = params;
    if (!Object.hasOwn(operations, name)) throw new HttpError(404, `Unknown operation: ${name}`);
    const runOperation = operations[name as keyof Demo] as (...args: unknown[]) => unknown;
    const args = Array.isArray(body) ? body : [];
    return sendResponse(reply, runOperation(...args));
  });
}

/** Editions by subdomain, e.g. `parents.localhost`. Most browsers resolve any `*.localhost` address to this machine. */
const editionsByHost: Record<string, string | undefined> = { parents: 'ParentApp', phones: 'Tesqal' };

function addSettingsRoute(server: FastifyInstance, control: Control) {
  server.get('/settings.json', (request, reply) => {
    // Use the demo's own settings rather than those in `dist/`, which may have been changed to build a phone app for
    // real servers.
    const settings = JSON.parse(readFileSync(resolve(projectFolder, 'public/settings.json'), 'utf8'));
    reply.header('cache-control', 'no-cache');
    const appName = editionsByHost[request.hostname.split('.')[0]];
    const editionSettings = appName ? mergeSettings(settings, { app: { appName } }) : settings;
    return sendResponse(reply, mergeSettings(editionSettings, control.getSettingsOverlay()));
  });
}

/** Deep-merges the overlay into a copy of the settings. Arrays are replaced, not merged. */
function mergeSettings(settings: Record<string, unknown>, overlay: object): Record<string, unknown> {
  const mergedSettings = { ...settings };
  for (const [key, value] of Object.entries(overlay)) {
    const isGroup = typeof value === 'object' && value !== null && !Array.isArray(value);
    mergedSettings[key] = isGroup
      ? mergeSettings((mergedSettings[key] ?? {}) as Record<string, unknown>, value)
      : value;
  }
  return mergedSettings;
}
