/*
 * Serves the files of a built app from disk, with a content type and cache rule derived from the
 * file name. `appFileHandler` fixes the folder once and returns an async handler, which maps a
 * request path to a file and reads it again on each request. Gzip results are kept in a map that
 * lives as long as the handler. A file that can't be read gives undefined, so the caller decides
 * what to answer instead.
 */
import { readFile } from 'node:fs/promises';
import type { IncomingHttpHeaders } from 'node:http';
import { extname, join, resolve, sep } from 'node:path';
import { gzipSync } from 'node:zlib';
import { decode, Reply } from './router.ts';

const TYPES: Record<string, string> = {
  '.html': 'text/html; charset=utf-8',
  '.js': 'text/javascript; charset=utf-8',
  '.mjs': 'text/javascript; charset=utf-8',
  '.css': 'text/css; charset=utf-8',
  '.json': 'application/json; charset=utf-8',
  '.map': 'application/json',
  '.svg': 'image/svg+xml',
  '.txt': 'text/plain; charset=utf-8',
  '.wasm': 'application/wasm',
  '.ico': 'image/x-icon',
  '.png': 'image/png',
  '.jpg': 'image/jpeg',
  '.jpeg': 'image/jpeg',
  '.gif': 'image/gif',
  '.webp': 'image/webp',
  '.bmp': 'image/bmp',
  '.mp4': 'video/mp4',
  '.mov': 'video/quicktime',
  '.webm': 'video/webm',
  '.mp3': 'audio/mpeg',
  '.m4a': 'audio/mp4',
  '.aac': 'audio/aac',
  '.wav': 'audio/wav',
  '.woff2': 'font/woff2',
  '.pdf': 'application/pdf',
  '.doc': 'application/msword',
  '.docx': 'application/vnd.openxmlformats-officedocument.wordprocessingml.document',
  '.xls': 'application/vnd.ms-excel',
  '.xlsx': 'application/vnd.openxmlformats-officedocument.spreadsheetml.sheet',
};
export const contentTypeOf = (name: string) => TYPES[extname(name).toLowerCase()] ?? 'application/octet-stream';

const COMPRESSIBLE = /text|json|javascript|svg|wasm/;
/** File names with a hash of the content. Such files never change. */
const HASHED = /-[\w-]{8}\.(js|css)$/;

/** Returns a handler for the files of the built app. The handler returns undefined for unknown files. */
export function appFileHandler(folder: string) {
  const root = resolve(folder);
  const compressed = new Map<string, { body: Buffer; gzip: Buffer }>();

  return async (pathname: string, headers: IncomingHttpHeaders): Promise<Reply | undefined> => {
    const path = join(root, decode(pathname === '/' ? '/index.html' : pathname));
    // The separator keeps out sibling folders: with the root `/srv/app`, the path `/srv/app-old/x`
    // starts with the root but not with `/srv/app/`.
    if (!path.startsWith(root + sep)) return undefined;
    const body = await readFile(path).catch(() => undefined);
    if (!body) return undefined;
    const type = contentTypeOf(path);
    const replyHeaders = {
      'Content-Type': type,
      'Cache-Control': HASHED.test(path) ? 'public, max-age=31536000, immutable' : 'no-cache',
    };
    // A missing header becomes the text "undefined", which doesn't contain "gzip", so such clients
    // get the plain body.
    if (!COMPRESSIBLE.test(type) || !String(headers['accept-encoding']).includes('gzip'))
      return new Reply(body, replyHeaders);
    // a new build can change the file while the gateway runs
    let entry = compressed.get(path);
    // Comparing the bytes costs less than compressing again. A changed file replaces its entry, so
    // the map holds one version per path.
    if (!entry?.body.equals(body)) compressed.set(path, (entry = { body, gzip: gzipSync(body) }));
    return new Reply(entry.gzip, { ...replyHeaders, 'Content-Encoding': 'gzip', Vary: 'Accept-Encoding' });
  };
}
