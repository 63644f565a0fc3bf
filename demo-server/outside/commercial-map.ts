import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import { Content, type Routes } from '../routes.ts';

/** Stands in for the maker's script of the commercial web map. Like there, the page brings the company's key. */
export function commercialMap({ thirdParty }: Routes) {
  const script = join(import.meta.dirname, 'commercial-map.client.js');
  thirdParty.get('/maps/script.js', () => new Content('text/javascript; charset=utf-8', readFileSync(script)));
}
