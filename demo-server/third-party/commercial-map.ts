import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import { Content, type Routes } from '../routes.ts';

/** Serves a stand-in for the map script that `GoogleMapService` needs. Accepts any API key. */
export function addCommercialMapRoutes({ thirdParty }: Routes) {
  const scriptPath = join(import.meta.dirname, 'commercial-map.client.js');
  thirdParty.get('/maps/script.js', () => new Content('text/javascript; charset=utf-8', readFileSync(scriptPath)));
}
