import type { Routes } from './routes.ts';
import type { World } from './world.ts';

/** Settings that the servers keep by name, for everybody or for one company. */
export function preferences({ web }: Routes, _world: World) {
  const values: Record<string, unknown> = { TrackVersion_yrw: [1] };

  web.get('/login/getPreferences', ({ query }) => values[query.key] ?? '');
}
