import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import { Content, type Routes } from '../routes.ts';

/** The script of the commercial web map. It ignores the company's key, which the app adds to the URL. */
export function commercialMap({ thirdParty }: Routes) {
  const script = join(import.meta.dirname, 'commercial-map.client.js');
  thirdParty.get('/maps/script.js', () => new Content('text/javascript; charset=utf-8', readFileSync(script)));
}
