// Leads whatever the demo server answers from the development server to it.
import { areas } from '../demo-server/areas.ts';
import { Routes } from '../demo-server/routes.ts';
import { createWorld } from '../demo-server/world/create-world.ts';

const target = `http://localhost:${process.env.DEMO_PORT ?? 4300}`;
const routes = new Routes();
const world = createWorld();
areas.forEach(area => area(routes, world));

const paths = [...routes.list.map(({ path }) => path), ...routes.sockets.keys()];
const proxies = Object.fromEntries(paths.map(path => [`/${path.split('/')[1]}`, { target, ws: true }]));

// By then the development server has put the file's own path in place of /settings.json.
const settings = { '^/@fs/.*/public/settings\\.json': { target, rewrite: () => '/settings.json' } };

export default { ...proxies, ...settings };
