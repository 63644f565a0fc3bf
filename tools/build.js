import { spawnSync } from 'node:child_process';
import { existsSync, globSync, statSync } from 'node:fs';

const written = file => (existsSync(file) ? statSync(file).mtimeMs : 0);

/** Builds the app where there is no production build yet, or an old one. */
export function buildIfStale() {
  // A build for development has no such file.
  const builtAt = written('dist/3rdpartylicenses.txt') && written('dist/index.html');
  const isStale = globSync(['src/**/*', 'public/**/*', 'package-lock.json']).some(file => written(file) > builtAt);
  if (isStale && spawnSync('npm run build', { stdio: 'inherit', shell: true }).status !== 0) process.exit(1);
}
