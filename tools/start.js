// Runs the demo server and the app for development, and ends them together.
import { spawn } from 'node:child_process';
import { once } from 'node:events';
import { connect } from 'node:net';
import { setTimeout } from 'node:timers/promises';

const { PORT = '4200', DEMO_PORT = '4300' } = process.env;
const address = `http://localhost:${PORT}`;
const children = [];
// No shell starts them: on Windows they would outlive it.
const run = (port, ...script) => {
  // In dist/ the demo server would find an app too, but an older one.
  const env = { ...process.env, PORT: port, DEMO_PORT, APP_ADDRESS: address, DIST: 'public' };
  children.push(spawn(process.execPath, script, { stdio: 'inherit', env }).on('exit', code => end(code ?? 1)));
};

/** Whether a program listens at one of the two addresses that browsers try for "localhost". */
function isOpen(port) {
  const sockets = ['127.0.0.1', '::1'].map(host => connect(port, host));
  return Promise.any(sockets.map(socket => once(socket, 'connect')))
    .then(
      () => true,
      () => false,
    )
    .finally(() => sockets.forEach(socket => socket.destroy()));
}

function end(code) {
  children.forEach(child => child.kill());
  process.exit(code);
}
process.on('SIGINT', () => end(0));
process.on('SIGTERM', () => end(0));

if (PORT === DEMO_PORT) {
  console.error(`The app and the demo server can't both use port ${PORT}. Set DEMO_PORT to a different port.`);
  end(1);
}
for (const [name, port] of Object.entries({ PORT, DEMO_PORT })) {
  if (!(await isOpen(port))) continue;
  console.error(`Port ${port} is already in use. Stop the program that uses it, or set ${name} to a different port.`);
  end(1);
}

run(PORT, 'node_modules/@angular/cli/bin/ng.js', 'serve');
while (!(await isOpen(PORT))) await setTimeout(500);

// Comes last, so that the logins it prints stay in view.
run(DEMO_PORT, '--watch', 'demo-server/main.ts');
