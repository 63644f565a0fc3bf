import { resolve } from 'node:path';
import { defineConfig } from 'vitest/config';

/** Tests that replace modules or global objects. Each runs in its own environment, so that it affects no others. */
const isolatedTests = [
  'src/app/blocks/document-field/document-body.spec.ts',
  'src/app/blocks/sheet/sheet-upload.spec.ts',
  'src/app/services/session/push-registration.spec.ts',
];

// In India, a new day starts hours before it does in UTC. So tests fail if code mistakenly converts a local date to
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
