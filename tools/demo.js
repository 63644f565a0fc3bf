// Serves the production build and the demo server on one port.
import { buildIfStale } from './build.js';

buildIfStale();
await import('../demo-server/main.ts');
