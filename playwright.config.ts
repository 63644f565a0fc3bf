import { availableParallelism } from 'node:os';
import { defineConfig, devices } from '@playwright/test';
import { findBrowser } from './tools/browser.js';

// As in vitest.config.ts. The browser and the demo server that the tests start take it over.
process.env['TZ'] = 'Asia/Kolkata';

export default defineConfig({
  testDir: 'e2e',
  fullyParallel: true,
  forbidOnly: !!process.env['CI'],
  // For slow moments of a busy machine. The report names what passed at the second try.
  retries: 1,
  // Room for a busy machine; a test that passes takes seconds.
  timeout: 90_000,
  expect: { timeout: 30_000 },
  workers: Math.min(availableParallelism(), 6),
  reporter: [['list'], ['html', { open: 'never' }]],
  use: {
    ...devices['Desktop Chrome'],
    viewport: { width: 1440, height: 900 },
    launchOptions: { executablePath: findBrowser() },
    // Recording every first try would cost a quarter of the time.
    trace: 'on-first-retry',
    contextOptions: { reducedMotion: 'reduce' },
  },
});
