// Makes the development server forward requests to the demo server. The paths come from the demo server's own routes,
// so there's no list to update when you add an endpoint.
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

// `/settings.json` needs its own rule, because the development server rewrites this URL to the file's path on disk
// before it looks for a matching proxy.
const settingsProxy = { '^/@fs/.*/public/settings\\.json': { target, rewrite: () => '/settings.json' } };

export default { ...proxies, ...settingsProxy };
