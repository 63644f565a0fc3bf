import { spawnSync } from 'node:child_process';
import { existsSync, globSync, statSync } from 'node:fs';

const modificationTime = file => (existsSync(file) ? statSync(file).mtimeMs : 0);

/** Runs the production build if there isn't one yet, or if the source files have changed since the last one. */
export function buildIfStale() {
  // Development builds don't include the licence file.
  const isProductionBuild = existsSync('dist/3rdpartylicenses.txt');
  const builtAt = isProductionBuild ? modificationTime('dist/index.html') : 0;
  const sourceFiles = globSync(['src/**/*', 'public/**/*', 'package-lock.json']);
  const isStale = sourceFiles.some(file => modificationTime(file) > builtAt);
  if (!isStale) return;
  const { status } = spawnSync('npm run build', { stdio: 'inherit', shell: true });
  if (status !== 0) process.exit(1);
}
