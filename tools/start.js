// Runs the demo server and the app for development, and ends them together.
import { spawn } from 'node:child_process';
import { setTimeout } from 'node:timers/promises';

const { PORT = '4200', DEMO_PORT = '4300' } = process.env;
const address = `http://localhost:${PORT}`;
const children = [];
const run = (port, command, ...args) => {
  // The demo server answers for the settings in public/, whatever was built.
  const env = { ...process.env, PORT: port, DEMO_PORT, APP_ADDRESS: address, DIST: 'public' };
  children.push(spawn(command, args, { stdio: 'inherit', env }).on('exit', end));
};
const isUp = () =>
  fetch(address).then(
    () => true,
    () => false,
  );

function end() {
  children.forEach(child => child.kill());
  process.exit();
}
process.on('SIGINT', end);
process.on('SIGTERM', end);

run(PORT, 'ng', 'serve');
while (!(await isUp())) await setTimeout(500);

// Comes last, so that the logins it prints stay in view.
run(DEMO_PORT, 'node', '--watch', 'demo-server/main.ts');
