// Settings for the development server: it forwards all requests that the demo server handles.
import { areas } from '../demo-server/areas.ts';
import { Routes } from '../demo-server/routes.ts';
import { createWorld } from '../demo-server/world/create-world.ts';

const target = `http://localhost:${process.env.DEMO_PORT ?? 4300}`;

const routes = new Routes();
const world = createWorld();
areas.forEach(addRoutes => addRoutes(routes, world));
const paths = [...routes.httpRoutes.map(({ path }) => path), ...routes.socketHandlers.keys()];
const firstSegments = new Set(paths.map(path => `/${path.split('/')[1]}`));
const proxies = Object.fromEntries([...firstSegments].map(segment => [segment, { target, ws: true }]));

// /settings.json needs its own rule: the development server replaces this path by that of the file before it looks for
// a proxy.
const settingsProxy = { '^/@fs/.*/public/settings\\.json': { target, rewrite: () => '/settings.json' } };

export default { ...proxies, ...settingsProxy };
