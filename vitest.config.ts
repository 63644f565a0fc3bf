import { defineConfig } from 'vitest/config';

export default defineConfig({
  resolve: {
    alias: {
      '@app': new URL('./src/app', import.meta.url).pathname,
      '@env': new URL('./src/environments', import.meta.url).pathname,
    },
  },
  test: {
    include: ['src/**/*.spec.ts', 'demo-server/**/*.spec.ts', 'tools/**/*.spec.ts'],
    environment: 'jsdom',
    isolate: false,
    testTimeout: 30_000,
    setupFiles: ['tools/unit-tests.ts'],
  },
});
