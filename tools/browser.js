import { existsSync } from 'node:fs';
import { delimiter, join } from 'node:path';

// The headless shell comes first, because it runs the tests in two thirds of the time.
const programNames = ['chromium-headless-shell', 'chromium', 'chromium-browser', 'google-chrome', 'chrome'];

/**
 * Finds the browser for the tests: the one in the environment variable CHROMIUM, or else an installed one. Returns
 * `undefined` if there is none, in which case Playwright uses its own browser.
 */
export function findBrowser() {
  if (process.env.CHROMIUM) return process.env.CHROMIUM;
  const folders = (process.env.PATH ?? '').split(delimiter);
  const possibleFiles = folders.flatMap(folder => programNames.map(name => join(folder, name)));
  return possibleFiles.find(file => existsSync(file));
}
