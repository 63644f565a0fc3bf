import { resolve } from 'node:path';
import { defineConfig } from 'vitest/config';

/**
 * Test files that mock modules, or set globals that a module reads on import. The other test files in a worker share
 * globals and loaded modules, so each of these needs its own environment.
 */
const isolatedTests = [
  'src/app/blocks/document-field/document-body.spec.ts',
  'src/app/blocks/sheet/sheet-upload.spec.ts',
  'src/app/services/session/push-registration.spec.ts',
];

// Midnight in India is still the previous day in UTC, so tests can catch code that mistakenly converts a local date to
// UTC.
process.env['TZ'] = 'Asia/Kolkata';

export default defineConfig({
  resolve: {
    alias: {
      '@app': resolve(import.meta.dirname, 'src/app'),
      '@env': resolve(import.meta.dirname, 'src/environments'),
    },
  },
  test: {
    environment: 'jsdom',
    // Needed with Node.js 26, whose own `localStorage` would replace the one from jsdom.
    execArgv: process.allowedNodeEnvironmentFlags.has('--no-experimental-webstorage')
      ? ['--no-experimental-webstorage']
      : [],
    testTimeout: 30_000,
    // Starting a demo server takes a while on a busy machine.
    hookTimeout: 60_000,
    setupFiles: ['tools/unit-tests.ts'],
    projects: [
      {
        extends: true,
        test: {
          name: 'together',
          include: ['src/**/*.spec.ts', 'demo-server/**/*.spec.ts', 'tools/**/*.spec.ts'],
          exclude: isolatedTests,
          isolate: false,
        },
      },
      { extends: true, test: { name: 'alone', include: isolatedTests } },
    ],
  },
});
