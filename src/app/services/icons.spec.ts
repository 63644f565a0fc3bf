import { readdirSync, readFileSync } from 'node:fs';
import * as existing from 'ionicons/icons';
import { expect, it } from 'vitest';
import * as icons from './icons';

/**
 * Matches the places in the code that contain names of icons: icon elements, values called "icon", and any string with
 * a hyphen.
 */
const places = /<ion-icon\b[^>]*>|\bicons?(: [^,;]*| = \[[^\]]*|="[^"]*")|'[a-z]+(-[a-z]+)+'/g;
const fromElsewhere = /<ion-icon\b[^>]*\[name\]="(?!icon\(\)")[^'"]*(?<!\.icon)"/g;

it('are those that the app shows', () => {
  const files = readdirSync('src/app', { recursive: true, encoding: 'utf8' });
  const sources = files.filter(file => /\.(ts|html)$/.test(file) && !file.endsWith('.spec.ts'));
  const code = sources.map(file => readFileSync(`src/app/${file}`, 'utf8')).join('\n');
  expect(code.match(fromElsewhere)).toBeNull();
  const words = code.match(places)!.flatMap(place => place.match(/(?<=['"])[a-z-]+(?=['"])/g) ?? []);
  const names = words.map(word => word.replace(/-(.)/g, (_, letter: string) => letter.toUpperCase()));
  const shown = new Set(names.filter(name => name in existing));
  expect(Object.keys(icons).sort()).toEqual([...shown].sort());
});
