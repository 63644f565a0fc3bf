import { relative } from 'node:path';
import { Readable } from 'node:stream';
import { buffer } from 'node:stream/consumers';
import { promisify } from 'node:util';
import { brotliCompress, constants, gzip } from 'node:zlib';
import staticFiles from '@fastify/static';
import type { FastifyInstance } from 'fastify';

/** By the name of the encoding, preferred one first. */
const compressors = {
  br: (data: Buffer) => promisify(brotliCompress)(data, { params: { [constants.BROTLI_PARAM_QUALITY]: 5 } }),
  gzip: (data: Buffer) => promisify(gzip)(data),
};
const encodings = Object.keys(compressors) as (keyof typeof compressors)[];

function cacheControlFor(path: string) {
  // The names of these files contain a hash of their content.
  if (/\.(js|css|woff2)$/.test(path)) return 'public, max-age=31536000, immutable';
  return path.startsWith('svg/') ? 'max-age=604800' : 'no-cache';
}

/** Serves the built app as a production web server should: text is compressed, and unchanging files may be cached. */
export function serveBuiltApp(server: FastifyInstance, folder: string) {
  const compressedFiles = new Map<string, Promise<Buffer>>();

  return server.register(async app => {
    app.addHook('onSend', async (request, reply, payload) => {
      const isFile = payload instanceof Readable;
      const isText = /^text|javascript|json|svg/.test(String(reply.getHeader('content-type')));
      if (!isFile || !isText || reply.statusCode !== 200) return payload;

      reply.header('vary', 'accept-encoding');
      const acceptedEncodings = request.headers['accept-encoding']?.split(/[,;\s]+/) ?? [];
      const encoding = encodings.find(name => acceptedEncodings.includes(name));
      if (!encoding) return payload;

      // The ETag changes with the file, for example after another build.
      const key = [encoding, request.url, reply.getHeader('etag')].join(' ');
      if (compressedFiles.has(key)) payload.destroy();
      else compressedFiles.set(key, buffer(payload).then(compressors[encoding]));
      reply.header('content-encoding', encoding).removeHeader('content-length');
      return compressedFiles.get(key);
    });
    await app.register(staticFiles, {
      root: folder,
      cacheControl: false,
      setHeaders: (reply, path) => reply.header('cache-control', cacheControlFor(relative(folder, path))),
    });
  });
}
