import { existsSync, readFileSync } from 'node:fs';
import type { AddressInfo } from 'node:net';
import { resolve } from 'node:path';
import { setTimeout } from 'node:timers/promises';
import websocket from '@fastify/websocket';
import fastify, { type FastifyRequest } from 'fastify';
import { areas } from './areas.ts';
import { builtApp } from './built-app.ts';
import { createControl, type Demo } from './control.ts';
import { Refusal, Routes, type Asked, type Handler } from './routes.ts';
import { readBody, send } from './wire.ts';
import { createWorld } from './world/create-world.ts';
import type { World } from './world.ts';

const project = resolve(import.meta.dirname, '..');

/** Of the app's settings, for servers on this machine only. */
const credential = 'Basic ZGVtbzpkZW1v';

interface Options {
  /** Any free one unless given. */
  port?: number;
  /** Whether time passes by itself: vehicles drive and report. */
  moving?: boolean;
  log?: (line: string) => void;
}

/** Starts a server with a world of its own, and tells its address and how to control it. */
export async function startServer({ port = 0, moving: startsMoving = false, log = console.warn }: Options = {}) {
  const server = fastify({
    bodyLimit: 2 ** 26,
    forceCloseConnections: true,
    // A part of an address may hold a whole message.
    routerOptions: { maxParamLength: 2 ** 14 },
  });
  let world: World;
  let isMoving = startsMoving;
  let handlers: Map<string, Handler<never>>;
  let sockets: Routes['sockets'];

  const collect = () => {
    world = createWorld();
    const routes = new Routes();
    areas.forEach(area => area(routes, world));
    handlers = new Map(routes.list.map(({ method, path, handler }) => [`${method} ${path}`, handler]));
    sockets = routes.sockets;
    return routes;
  };
  const dropSockets = () => server.websocketServer.clients.forEach(socket => socket.terminate());

  const control = createControl({
    restart() {
      dropSockets();
      collect();
      isMoving = startsMoving;
    },
    world: () => world,
    dropSockets,
    move: wanted => (isMoving = wanted),
    push: message => server.websocketServer.clients.forEach(socket => socket.send(JSON.stringify(message))),
  });

  await server.register(websocket);
  server.removeAllContentTypeParsers();
  server.addContentTypeParser('*', { parseAs: 'buffer' }, (request: FastifyRequest, body: Buffer) =>
    readBody(request.headers['content-type'], body),
  );

  // The app may come from another address, or from a phone.
  server.addHook('onRequest', async (request, reply) => {
    reply.header('access-control-allow-origin', '*');
    if (request.method !== 'OPTIONS') return;
    return reply
      .code(204)
      .header('access-control-allow-methods', 'GET, POST, PUT, DELETE')
      .header('access-control-allow-headers', 'Authorization, Content-Type, responseType')
      .send();
  });

  server.addHook('preHandler', async (request, reply) => {
    const path = decodeURI(request.url.split('?')[0]);
    if (path.startsWith('/demo/')) return;
    if (needsCredential(request) && request.headers.authorization !== credential) return reply.code(401).send();
    const instead = control.receive({ method: request.method, path, query: request.query, body: request.body });
    if (instead.milliseconds) await setTimeout(instead.milliseconds);
    if (request.ws && control.refusesSockets()) return reply.code(503).send();
    if (instead.status) return send(reply.code(instead.status), instead.body);
  });

  server.setNotFoundHandler((request, reply) => {
    log(`No endpoint for ${request.method} ${request.url}`);
    return reply.code(404).send();
  });
  server.setErrorHandler((error: Error, request, reply) => {
    if (error instanceof Refusal) return send(reply.code(error.status), error.message);
    log(`${request.method} ${request.url} failed: ${error.stack}`);
    return reply.code(500).send();
  });

  const { list } = collect();
  for (const { method, path } of list) {
    server.route({
      method,
      url: path,
      handler: async (request, reply) =>
        send(reply, await handlers.get(`${method} ${path}`)!(request as unknown as Asked<never>)),
    });
  }
  for (const path of sockets!.keys()) {
    server.get(path, { websocket: true }, socket => sockets.get(path)!(socket));
  }

  server.post<{ Params: { operation: string }; Body: unknown }>('/demo/:operation', ({ params, body }, reply) => {
    const { operation } = params;
    if (!Object.hasOwn(control.operations, operation)) throw new Refusal(404, `Unknown operation: ${operation}`);
    const run = control.operations[operation as keyof Demo] as (...given: unknown[]) => unknown;
    return send(reply, run(...(Array.isArray(body) ? body : [])));
  });

  const built = resolve(project, process.env['DIST'] ?? 'dist');
  // Those in `dist/` may be of an installation, for its phone app.
  const settingsFile = resolve(project, 'public/settings.json');
  server.get('/settings.json', (_request, reply) =>
    send(
      reply.header('cache-control', 'no-cache'),
      merge(JSON.parse(readFileSync(settingsFile, 'utf8')), control.settings()),
    ),
  );
  if (existsSync(built)) await builtApp(server, built);

  const timer = setInterval(() => isMoving && world.events.emit('time', 0.25), 250);
  server.addHook('onClose', async () => clearInterval(timer));

  await server.listen({ port, host: 'localhost' });
  const { port: taken } = server.server.address() as AddressInfo;
  return {
    address: `http://localhost:${taken}`,
    demo: control.operations,
    world: () => world,
    close: () => server.close(),
  };
}

/** Scripts send the credential, except with deletes and form data; links and pictures cannot carry one. */
function needsCredential({ url, method, headers, ws }: FastifyRequest) {
  const isByScript = (headers['sec-fetch-dest'] ?? 'empty') === 'empty';
  const isForm = headers['content-type']?.startsWith('multipart/');
  return /^\/(fleettracking|fms|Admin)\//.test(url) && method !== 'DELETE' && isByScript && !isForm && !ws;
}

function merge(settings: Record<string, unknown>, overlay: object): Record<string, unknown> {
  const merged = { ...settings };
  for (const [key, value] of Object.entries(overlay)) {
    const isGroup = typeof value === 'object' && value !== null && !Array.isArray(value);
    merged[key] = isGroup ? merge((merged[key] ?? {}) as Record<string, unknown>, value) : value;
  }
  return merged;
}
