import { readdirSync, readFileSync } from 'node:fs';
import * as availableIcons from 'ionicons/icons';
import { expect, it } from 'vitest';
import * as icons from './icons';

/**
 * Matches code that may contain icon names: icon elements, anything called `icon` or `icons`, and strings with a
 * hyphen.
 */
const iconPattern = /<ion-icon\b[^>]*>|\bicons?(: [^,;]*| = \[[^\]]*|="[^"]*")|'[a-z]+(-[a-z]+)+'/g;
/**
 * Matches icon elements whose icon name this test can't find in the code, because it comes from neither a string nor a
 * property called `icon`.
 */
const unknownIconPattern = /<ion-icon\b[^>]*\[name\]="(?!icon\(\)")[^'"]*(?<!\.icon)"/g;

it('the list of icons contains exactly those that the app shows', () => {
  const files = readdirSync('src/app', { recursive: true, encoding: 'utf8' });
  const sources = files.filter(file => /\.(ts|html)$/.test(file) && !file.endsWith('.spec.ts'));
  const code = sources.map(file => readFileSync(`src/app/${file}`, 'utf8')).join('\n');
  expect(code.match(unknownIconPattern)).toBeNull();
  const strings = code.match(iconPattern)!.flatMap(match => match.match(/(?<=['"])[a-z-]+(?=['"])/g) ?? []);
  const camelCaseNames = strings.map(name => name.replace(/-(.)/g, (_, letter: string) => letter.toUpperCase()));
  const shownIcons = new Set(camelCaseNames.filter(name => name in availableIcons));
  expect(Object.keys(icons).sort()).toEqual([...shownIcons].sort());
});
