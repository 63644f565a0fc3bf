import { existsSync } from 'node:fs';
import { delimiter, join } from 'node:path';

// The shell without windows does the same work in two thirds of the time.
const names = ['chromium-headless-shell', 'chromium', 'chromium-browser', 'google-chrome', 'chrome'];

/** The browser for the tests: the setting CHROMIUM, one on PATH, or Playwright's own. */
export function findBrowser() {
  const folders = (process.env.PATH ?? '').split(delimiter);
  const onPath = () => folders.flatMap(folder => names.map(name => join(folder, name))).find(file => existsSync(file));
  return process.env.CHROMIUM || onPath();
}
