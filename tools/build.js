import { spawnSync } from 'node:child_process';
import { existsSync, globSync, statSync } from 'node:fs';

const written = file => (existsSync(file) ? statSync(file).mtimeMs : 0);

/** Builds the app where there is no build yet, or an old one. */
export function buildIfStale() {
  const builtAt = written('dist/index.html');
  const isStale = globSync(['src/**/*', 'public/**/*', 'package-lock.json']).some(file => written(file) > builtAt);
  if (isStale && spawnSync('npm run build', { stdio: 'inherit', shell: true }).status !== 0) process.exit(1);
}
