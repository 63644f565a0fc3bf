/**
 * Measures how well the app copes with huge numbers of vehicles, positions or records. Most benchmarks compare it with
 * a reference page, which does the same job with the same library but without the app's code. On a busy machine, only
 * the ratio between the two is meaningful.
 *
 *   npm run bench               all benchmarks, a few minutes
 *   npm run bench -- map-view   only map-view.bench.ts
 *   npm run bench -- --long     ten minutes of live messages or playback, to find memory leaks
 */
import { readdirSync } from 'node:fs';
import { parseArgs } from 'node:util';
import { chromium } from '@playwright/test';
import { startServer } from '../demo-server/server.ts';
import { findBrowser } from '../tools/browser.js';
import { buildIfStale } from '../tools/build.js';
import { messagesPerSecond, usePngTiles, vehicleCount, type Benchmark } from './measure.ts';

const { values: options, positionals: names } = parseArgs({
  options: { long: { type: 'boolean' } },
  allowPositionals: true,
});
const allFiles = readdirSync(import.meta.dirname).filter(file => file.endsWith('.bench.ts'));
const files = names.length ? names.map(name => `${name}.bench.ts`) : allFiles;

buildIfStale();
for (const file of files) {
  const { default: runBenchmark }: { default: Benchmark } = await import(`./${file}`);
  const server = await startServer();
  server.demo.addLargeFleet(vehicleCount, messagesPerSecond);
  // Advance the demo server's clock in steps that are just long enough for one vehicle in the large fleet to report.
  const secondsPerMessage = 1 / messagesPerSecond;
  const clock = setInterval(
    () => server.world().events.emit('timePassed', secondsPerMessage),
    1000 * secondsPerMessage,
  );
  const browser = await chromium.launch({ executablePath: findBrowser() });
  try {
    const context = { browser, server, measuringSeconds: options.long ? 600 : 15 };
    await usePngTiles(context);
    await runBenchmark(context);
  } finally {
    clearInterval(clock);
    await browser.close();
    await server.close();
  }
}
