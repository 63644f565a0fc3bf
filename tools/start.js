// Starts the development server and the demo server. If either process exits, the other is stopped too.
import { spawn } from 'node:child_process';
import { once } from 'node:events';
import { connect } from 'node:net';
import { setTimeout as sleep } from 'node:timers/promises';

const { PORT = '4200', DEMO_PORT = '4300' } = process.env;
const appAddress = `http://localhost:${PORT}`;
const childProcesses = [];

/**
 * Runs a Node.js script in a child process. We don't start it through a shell, because on Windows it would keep running
 * after we kill the shell.
 */
const runScript = (port, ...script) => {
  // Without DIST, the demo server would serve the app from dist/, which may contain an outdated build.
  const env = { ...process.env, PORT: port, DEMO_PORT, APP_ADDRESS: appAddress, DIST: 'public' };
  const childProcess = spawn(process.execPath, script, { stdio: 'inherit', env });
  childProcess.on('exit', code => end(code ?? 1));
  childProcesses.push(childProcess);
};

/** Whether anything is listening on this port. Browsers try both IPv4 and IPv6 for "localhost", so we check both. */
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
  childProcesses.forEach(childProcess => childProcess.kill());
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

runScript(PORT, 'node_modules/@angular/cli/bin/ng.js', 'serve');
while (!(await isOpen(PORT))) await sleep(500);

// Start the demo server last. It prints the logins, and the build output would push them off the screen.
runScript(DEMO_PORT, '--watch', 'demo-server/main.ts');
