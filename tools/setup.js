// Installs what is missing. Runs before the other commands, with whatever Node the machine has.
import { execFileSync, spawnSync } from 'node:child_process';
import { existsSync, statSync } from 'node:fs';

const run = (command, ...args) => execFileSync(command, args, { stdio: 'inherit', shell: process.platform === 'win32' });
const changed = file => (existsSync(file) ? statSync(file).mtimeMs : 0);

if (changed('node_modules/.package-lock.json') < changed('package-lock.json')) run('npm', 'ci');

if (process.argv.includes('--browser')) {
  const { findBrowser } = await import('./browser.js');
  if (!findBrowser()) installBrowser();
}

function installBrowser() {
  const canUsePackages = process.getuid?.() === 0 && spawnSync('apt-get', ['--version']).status === 0;
  if (!canUsePackages) return run('npx', 'playwright', 'install', 'chromium');
  run('apt-get', 'update', '-qq');
  run('apt-get', 'install', '-y', '-qq', 'chromium');
}
