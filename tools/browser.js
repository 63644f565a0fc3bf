import { existsSync } from 'node:fs';
import { delimiter, join } from 'node:path';

// The headless shell comes first, because it runs the tests in two thirds of the time.
const programNames = ['chromium-headless-shell', 'chromium', 'chromium-browser', 'google-chrome', 'chrome'];

/**
 * Returns the path of the browser for the tests: the one in the environment variable CHROMIUM, or one that is
 * installed. Returns `undefined` if there is none. Playwright then uses its own browser.
 */
export function findBrowser() {
  if (process.env.CHROMIUM) return process.env.CHROMIUM;
  const folders = (process.env.PATH ?? '').split(delimiter);
  const possibleFiles = folders.flatMap(folder => programNames.map(name => join(folder, name)));
  return possibleFiles.find(file => existsSync(file));
}
