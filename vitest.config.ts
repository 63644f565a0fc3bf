import { resolve } from 'node:path';
import { defineConfig } from 'vitest/config';

/** These replace modules or the browser's own objects, so none of the others may run beside them. */
const alone = [
  'src/app/blocks/document-field/document-body.spec.ts',
  'src/app/blocks/sheet/sheet-upload.spec.ts',
  'src/app/services/session/push-registration.spec.ts',
];

// At midnight in India, UTC still has the day before. So a date that goes through UTC by mistake fails a test.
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
    testTimeout: 30_000,
    // On a busy machine a demo server takes a while to start.
    hookTimeout: 60_000,
    setupFiles: ['tools/unit-tests.ts'],
    projects: [
      {
        extends: true,
        test: {
          name: 'together',
          include: ['src/**/*.spec.ts', 'demo-server/**/*.spec.ts', 'tools/**/*.spec.ts'],
          exclude: alone,
          isolate: false,
        },
      },
      { extends: true, test: { name: 'alone', include: alone } },
    ],
  },
});
