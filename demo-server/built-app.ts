import { relative } from 'node:path';
import { Readable } from 'node:stream';
import { buffer } from 'node:stream/consumers';
import { promisify } from 'node:util';
import { brotliCompress, constants, gzip } from 'node:zlib';
import staticFiles from '@fastify/static';
import type { FastifyInstance } from 'fastify';

const packers = {
  br: (data: Buffer) => promisify(brotliCompress)(data, { params: { [constants.BROTLI_PARAM_QUALITY]: 5 } }),
  gzip: (data: Buffer) => promisify(gzip)(data),
};

/** These have a hash in their names, so they never change. */
const hashed = /\.(js|css|woff2)$/;

const keepFor = (path: string) =>
  hashed.test(path) ? 'public, max-age=31536000, immutable' : path.startsWith('svg/') ? 'max-age=604800' : 'no-cache';

/** Serves the app as a web server should: its texts compressed, and for browsers to keep what cannot change. */
export function builtApp(server: FastifyInstance, root: string) {
  const packed = new Map<string, Promise<Buffer>>();

  return server.register(async app => {
    app.addHook('onSend', async (request, reply, payload) => {
      const accepted = request.headers['accept-encoding']?.split(/[,;\s]+/) ?? [];
      const encoding = (['br', 'gzip'] as const).find(name => accepted.includes(name));
      const isText = /^text|javascript|json|svg/.test(String(reply.getHeader('content-type')));
      if (!(payload instanceof Readable) || !isText || reply.statusCode !== 200) return payload;
      reply.header('vary', 'accept-encoding');
      if (!encoding) return payload;
      const key = [encoding, request.url, reply.getHeader('etag')].join(' ');
      if (packed.has(key)) payload.destroy();
      else packed.set(key, buffer(payload).then(packers[encoding]));
      reply.header('content-encoding', encoding).removeHeader('content-length');
      return packed.get(key);
    });
    await app.register(staticFiles, {
      root,
      cacheControl: false,
      setHeaders: (reply, path) => reply.header('cache-control', keepFor(relative(root, path))),
    });
  });
}
