// Installs dependencies if they're missing or out of date. npm runs this script before `npm start`, `npm test` and
// others, so it can't rely on any packages. That includes the project's own version of Node.js, so the script has to
// work in every version we support.
import { execFileSync, spawnSync } from 'node:child_process';
import { existsSync, lstatSync, statSync } from 'node:fs';

const run = (command, ...args) =>
  execFileSync(command, args, { stdio: 'inherit', shell: process.platform === 'win32' });
const modificationTime = file => (existsSync(file) ? statSync(file).mtimeMs : 0);

// If `node_modules` is a symlink, it belongs to another worktree, which installs its own packages.
const isLinked = existsSync('node_modules') && lstatSync('node_modules').isSymbolicLink();
const isOutdated = modificationTime('node_modules/.package-lock.json') < modificationTime('package-lock.json');
if (!isLinked && isOutdated) run('npm', 'ci', '--loglevel', 'error');

if (process.argv.includes('--browser')) {
  const { findBrowser } = await import('./browser.js');
  if (!findBrowser()) installBrowser();
}

/** Installs Chromium through apt, or falls back to Playwright's own build if that isn't possible. */
function installBrowser() {
  const isRoot = process.getuid?.() === 0;
  const runApt = (...args) => spawnSync('apt-get', args, { stdio: 'inherit' }).status === 0;
  // Skip recommended packages, such as printer services. The fonts are for tests that measure page layouts.
  const installPackage = name => runApt('install', '-y', '-qq', '--no-install-recommends', name, 'fonts-liberation');
  const isInstalled = isRoot && runApt('update', '-qq') && ['chromium-headless-shell', 'chromium'].some(installPackage);
  if (!isInstalled) run('npx', 'playwright', 'install', 'chromium');
}
