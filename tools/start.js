// Runs the demo server and the app for development, and ends them together.
import { spawn } from 'node:child_process';
import { setTimeout } from 'node:timers/promises';

const address = 'http://localhost:4200';
const children = [];
const run = (command, ...args) => children.push(spawn(command, args, { stdio: 'inherit' }).on('exit', end));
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

run('ng', 'serve', '--port', '4200');
while (!(await isUp())) await setTimeout(500);

// Comes last, so that the logins it prints stay in view.
console.log(`\nThe app is at ${address}`);
run('node', '--watch', 'demo-server/main.ts');
