// @vitest-environment node
import { mkdirSync, mkdtempSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { dirname, join } from 'node:path';
import { brotliDecompressSync } from 'node:zlib';
import fastify from 'fastify';
import { expect, it } from 'vitest';
import { serveBuiltApp } from './built-app.ts';

it('compresses text, and lets browsers cache files with a hash in their name', async () => {
  const folder = mkdtempSync(join(tmpdir(), 'built-'));
  // All five files get these same 1,600 characters, even the font, because the content type
  // depends on the file extension alone.
  const text = 'const fleet = 1;'.repeat(100);
  for (const file of [
    'index.html',
    'main-5AJ5KHMC.js',
    'media/font-Z3L7IC7Y.woff2',
    'assets/old-location.svg',
    'svg/car.svg',
  ]) {
    // The recursive option creates `media`, `assets` and `svg`, and also keeps the call from
    // failing for `index.html`, whose folder already exists.
    mkdirSync(dirname(join(folder, file)), { recursive: true });
    writeFileSync(join(folder, file), text);
  }
  const server = fastify();
  await serveBuiltApp(server, folder);

  const forever = 'public, max-age=31536000, immutable';
  // The font has no encoding because its content type doesn't match the pattern for text.
  for (const [path, cacheControl, encoding] of [
    ['/', 'no-cache', 'br'],
    ['/main-5AJ5KHMC.js', forever, 'br'],
    // The second request for a file gets the compressed version from memory.
    ['/main-5AJ5KHMC.js', forever, 'br'],
    ['/media/font-Z3L7IC7Y.woff2', forever, undefined],
    ['/assets/old-location.svg', 'no-cache', 'br'],
    ['/svg/car.svg', 'max-age=604800', 'br'],
  ]) {
    // The header lists gzip first, yet `br` is expected, since the server's own order of
    // preference decides. `rawPayload` keeps the compressed bytes intact for decompression.
    const { headers, rawPayload } = await server.inject({ url: path, headers: { 'accept-encoding': 'gzip, br' } });
    // Including the path makes a failure show which request it belongs to.
    expect([path, headers['cache-control'], headers['content-encoding']]).toEqual([path, cacheControl, encoding]);
    expect(String(encoding ? brotliDecompressSync(rawPayload) : rawPayload)).toBe(text);
  }
  await server.close();
});
