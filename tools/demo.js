// Serves the production build and the demo server on one port.
import { spawnSync } from 'node:child_process';
import { existsSync, globSync, statSync } from 'node:fs';

const run = (command, ...args) => spawnSync(command, args, { stdio: 'inherit' }).status;
const written = file => (existsSync(file) ? statSync(file).mtimeMs : 0);
const builtAt = written('dist/index.html');
const isStale = globSync(['src/**/*', 'public/**/*', 'package-lock.json']).some(file => written(file) > builtAt);

if (isStale && run('npm', 'run', 'build') !== 0) process.exit(1);
process.exit(run('node', 'demo-server/main.ts') ?? 0);
