// @vitest-environment node
import { mkdirSync, mkdtempSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { dirname, join } from 'node:path';
import { brotliDecompressSync } from 'node:zlib';
import fastify from 'fastify';
import { expect, it } from 'vitest';
import { builtApp } from './built-app.ts';

it('compresses texts, and lets browsers keep the files whose names change with them', async () => {
  const root = mkdtempSync(join(tmpdir(), 'built-'));
  const text = 'const fleet = 1;'.repeat(100);
  for (const file of [
    'index.html',
    'main-5AJ5KHMC.js',
    'media/font-Z3L7IC7Y.woff2',
    'assets/old-location.svg',
    'svg/car.svg',
  ]) {
    mkdirSync(dirname(join(root, file)), { recursive: true });
    writeFileSync(join(root, file), text);
  }
  const server = fastify();
  await builtApp(server, root);
  const get = (url: string) => server.inject({ url, headers: { 'accept-encoding': 'gzip, br' } });

  const kept = 'public, max-age=31536000, immutable';
  for (const [file, cache, encoding] of [
    ['/', 'no-cache', 'br'],
    ['/main-5AJ5KHMC.js', kept, 'br'],
    ['/main-5AJ5KHMC.js', kept, 'br'],
    ['/media/font-Z3L7IC7Y.woff2', kept, undefined],
    ['/assets/old-location.svg', 'no-cache', 'br'],
    ['/svg/car.svg', 'max-age=604800', 'br'],
  ]) {
    const { headers, rawPayload } = await get(file!);
    expect([file, headers['cache-control'], headers['content-encoding']]).toEqual([file, cache, encoding]);
    expect(String(encoding ? brotliDecompressSync(rawPayload) : rawPayload)).toBe(text);
  }
  await server.close();
});
