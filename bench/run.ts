/**
 * How the screens with many vehicles, points or records keep up, beside bare pages with their libraries, the same data
 * and the same messages. On a busy machine the ratios still hold, the other figures don't.
 *
 *   npm run bench               all of them, a few minutes
 *   npm run bench -- map-view   one of them, by its file
 *   npm run bench -- --long     ten minutes of messages, for the memory
 */
import { readdirSync } from 'node:fs';
import { parseArgs } from 'node:util';
import { chromium } from '@playwright/test';
import { startServer } from '../demo-server/server.ts';
import { findBrowser } from '../tools/browser.js';
import { buildIfStale } from '../tools/build.js';
import { messagesPerSecond, showPictures, vehicles, type Bench } from './measure.ts';

const { values, positionals } = parseArgs({ options: { long: { type: 'boolean' } }, allowPositionals: true });
const all = readdirSync(import.meta.dirname).filter(file => file.endsWith('.bench.ts'));
const chosen = positionals.length ? positionals.map(name => `${name}.bench.ts`) : all;

buildIfStale();
for (const file of chosen) {
  const { default: measure }: { default: Bench } = await import(`./${file}`);
  const server = await startServer();
  server.demo.addLargeFleet(vehicles, messagesPerSecond);
  const step = 1 / messagesPerSecond;
  const clock = setInterval(() => server.world().events.emit('timePassed', step), 1000 * step);
  const browser = await chromium.launch({ executablePath: findBrowser() });
  try {
    const setting = { browser, server, seconds: values.long ? 600 : 15 };
    await showPictures(setting);
    await measure(setting);
  } finally {
    clearInterval(clock);
    await browser.close();
    await server.close();
  }
}
