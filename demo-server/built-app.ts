import { relative } from 'node:path';
import { Readable } from 'node:stream';
import { buffer } from 'node:stream/consumers';
import { promisify } from 'node:util';
import { brotliCompress, constants, gzip } from 'node:zlib';
import staticFiles from '@fastify/static';
import type { FastifyInstance } from 'fastify';

/** Compression functions by encoding, in order of preference. */
const compressors = {
  br: (data: Buffer) => promisify(brotliCompress)(data, { params: { [constants.BROTLI_PARAM_QUALITY]: 5 } }),
  gzip: (data: Buffer) => promisify(gzip)(data),
};
const encodings = Object.keys(compressors) as (keyof typeof compressors)[];

function getCacheControl(path: string) {
  // In production builds, these file names contain a hash of the content, so browsers can cache the files forever.
  if (/\.(js|css|woff2)$/.test(path)) return 'public, max-age=31536000, immutable';
  return path.startsWith('svg/') ? 'max-age=604800' : 'no-cache';
}

/**
 * Serves the built app the way a production web server should, with compressed text and long-lived caching of files
 * that don't change.
 */
export function serveBuiltApp(server: FastifyInstance, folder: string) {
  return server.register(async app => {
    compressTextFiles(app);
    await app.register(staticFiles, {
      root: folder,
      cacheControl: false,
      setHeaders: (reply, path) => reply.header('cache-control', getCacheControl(relative(folder, path))),
    });
  });
}

/** Compresses each text file the first time it's requested, and keeps the result in memory. */
function compressTextFiles(app: FastifyInstance) {
  const compressedFiles = new Map<string, Promise<Buffer>>();

  app.addHook('onSend', async (request, reply, payload) => {
    const isFile = payload instanceof Readable;
    const isText = /^text|javascript|json|svg/.test(String(reply.getHeader('content-type')));
    if (!isFile || !isText || reply.statusCode !== 200) return payload;

    reply.header('vary', 'accept-encoding');
    const acceptedEncodings = request.headers['accept-encoding']?.split(/[,;\s]+/) ?? [];
    const encoding = encodings.find(name => acceptedEncodings.includes(name));
    if (!encoding) return payload;
    reply.header('content-encoding', encoding).removeHeader('content-length');

    // The ETag changes along with the file, so we don't serve an outdated copy after a rebuild.
    const cacheKey = [encoding, request.url, reply.getHeader('etag')].join(' ');
    const cachedFile = compressedFiles.get(cacheKey);
    if (cachedFile) {
      // Close the file, since we don't need to read it.
      payload.destroy();
      return cachedFile;
    }
    const compressedFile = buffer(payload).then(compressors[encoding]);
    compressedFiles.set(cacheKey, compressedFile);
    return compressedFile;
  });
}
