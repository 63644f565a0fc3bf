// Installs what is missing. Runs before the other commands, with whatever Node the machine has.
import { execFileSync, spawnSync } from 'node:child_process';
import { existsSync, lstatSync, statSync } from 'node:fs';

const run = (command, ...args) =>
  execFileSync(command, args, { stdio: 'inherit', shell: process.platform === 'win32' });
const changed = file => (existsSync(file) ? statSync(file).mtimeMs : 0);

// A linked folder is shared with another work tree, and installed there.
const isLinked = existsSync('node_modules') && lstatSync('node_modules').isSymbolicLink();
if (!isLinked && changed('node_modules/.package-lock.json') < changed('package-lock.json'))
  run('npm', 'ci', '--loglevel', 'error');

if (process.argv.includes('--browser')) {
  const { findBrowser } = await import('./browser.js');
  if (!findBrowser()) installBrowser();
}

/** Debian's browser, where the machine has one to offer; else Playwright's own. */
function installBrowser() {
  const apt = (...args) => spawnSync('apt-get', args, { stdio: 'inherit' }).status === 0;
  const isInstalled =
    process.getuid?.() === 0 &&
    apt('update', '-qq') &&
    // What Debian merely recommends with it has services for printers and the like. The pages are measured with the fonts.
    ['chromium-headless-shell', 'chromium'].some(name =>
      apt('install', '-y', '-qq', '--no-install-recommends', name, 'fonts-liberation'),
    );
  if (!isInstalled) run('npx', 'playwright', 'install', 'chromium');
}
