import { defineConfig, devices } from '@playwright/test';
import { findBrowser } from './tools/browser.js';

export default defineConfig({
  testDir: 'e2e',
  fullyParallel: true,
  forbidOnly: !!process.env['CI'],
  retries: 0,
  // Room for a busy machine; a test that passes takes seconds.
  timeout: 90_000,
  expect: { timeout: 30_000 },
  workers: 6,
  reporter: [['list'], ['html', { open: 'never' }]],
  use: {
    ...devices['Desktop Chrome'],
    viewport: { width: 1440, height: 900 },
    launchOptions: { executablePath: findBrowser() },
    trace: 'retain-on-failure',
  },
});
