import { availableParallelism } from 'node:os';
import { defineConfig, devices } from '@playwright/test';
import { findBrowser } from './tools/browser.js';

// The same time zone as in the unit tests: vitest.config.ts explains why. The browser and the demo server inherit it.
process.env['TZ'] = 'Asia/Kolkata';

export default defineConfig({
  testDir: 'e2e',
  fullyParallel: true,
  forbidOnly: !!process.env['CI'],
  // A busy machine may be too slow for a moment. The report marks tests that passed only on the retry as flaky.
  retries: 1,
  // Tests usually take a few seconds. The rest is a reserve for busy machines.
  timeout: 90_000,
  expect: { timeout: 30_000 },
  workers: Math.min(availableParallelism(), 6),
  reporter: [['list'], ['html', { open: 'never' }]],
  use: {
    ...devices['Desktop Chrome'],
    viewport: { width: 1440, height: 900 },
    launchOptions: { executablePath: findBrowser() },
    // Recording all tests would take a quarter more time.
    trace: 'on-first-retry',
    contextOptions: { reducedMotion: 'reduce' },
  },
});
