// Installs missing dependencies. Runs before the other commands, so it must work without packages, and with any
// supported version of Node.js.
import { execFileSync, spawnSync } from 'node:child_process';
import { existsSync, lstatSync, statSync } from 'node:fs';

const run = (command, ...args) =>
  execFileSync(command, args, { stdio: 'inherit', shell: process.platform === 'win32' });
const modificationTime = file => (existsSync(file) ? statSync(file).mtimeMs : 0);

// A link leads to the packages of another worktree, which installs them itself.
const isLinked = existsSync('node_modules') && lstatSync('node_modules').isSymbolicLink();
const isOutdated = modificationTime('node_modules/.package-lock.json') < modificationTime('package-lock.json');
if (!isLinked && isOutdated) run('npm', 'ci', '--loglevel', 'error');

if (process.argv.includes('--browser')) {
  const { findBrowser } = await import('./browser.js');
  if (!findBrowser()) installBrowser();
}

/** Installs Chromium as a Debian package. If that isn't possible, installs Playwright's own browser. */
function installBrowser() {
  const isRoot = process.getuid?.() === 0;
  const runApt = (...args) => spawnSync('apt-get', args, { stdio: 'inherit' }).status === 0;
  // Leaves out recommended packages, such as printer services. The tests that measure pages need the fonts.
  const installPackage = name => runApt('install', '-y', '-qq', '--no-install-recommends', name, 'fonts-liberation');
  const isInstalled = isRoot && runApt('update', '-qq') && ['chromium-headless-shell', 'chromium'].some(installPackage);
  if (!isInstalled) run('npx', 'playwright', 'install', 'chromium');
}
