import { availableParallelism } from 'node:os';
import { defineConfig, devices } from '@playwright/test';
import { findBrowser } from './tools/browser.js';

// `vitest.config.ts` explains why tests run in this time zone. The browser and the demo server inherit it.
process.env['TZ'] = 'Asia/Kolkata';

export default defineConfig({
  testDir: 'e2e',
  fullyParallel: true,
  forbidOnly: !!process.env['CI'],
  // Retry once, because a busy machine can be too slow for a moment. The report marks tests that only passed on the
  // retry as flaky.
  retries: 1,
  // Tests usually take a few seconds. The rest is headroom for busy machines.
  timeout: 90_000,
  expect: { timeout: 30_000 },
  workers: Math.min(availableParallelism(), 6),
  reporter: [['list'], ['html', { open: 'never' }]],
  use: {
    ...devices['Desktop Chrome'],
    viewport: { width: 1440, height: 900 },
    launchOptions: { executablePath: findBrowser() },
    // Recording a trace of every test would make the run take a quarter longer.
    trace: 'on-first-retry',
    contextOptions: { reducedMotion: 'reduce' },
  },
});
