// Runs the demo server and the app for development, and ends them together.
import { spawn } from 'node:child_process';

console.log('\nThe app will be at http://localhost:4200\n');

const children = [
  spawn('node', ['--watch', 'demo-server/main.ts'], { stdio: 'inherit' }),
  spawn('ng', ['serve', '--port', '4200'], { stdio: 'inherit' }),
];
const end = () => children.forEach(child => child.kill());
children.forEach(child => child.on('exit', end));
process.on('SIGINT', end);
process.on('SIGTERM', end);
