import { createHash } from 'node:crypto';
import { realpathSync } from 'node:fs';
import { readdir, readFile, realpath, stat } from 'node:fs/promises';
import type { IncomingMessage } from 'node:http';
import { extname, join, relative, sep } from 'node:path';
import { promisify } from 'node:util';
import { brotliCompress, constants, gzip } from 'node:zlib';
import { contentType, isCompressible } from './contentTypes';
import type { HttpResponse } from './HttpResponse';

const compressors = {
  br: (bytes: Buffer) =>
    promisify(brotliCompress)(bytes, {
      params: { [constants.BROTLI_PARAM_QUALITY]: 6, [constants.BROTLI_PARAM_SIZE_HINT]: bytes.length },
    }),
  gzip: (bytes: Buffer) => promisify(gzip)(bytes, { level: 6 }),
};
type Encoding = keyof typeof compressors;

interface CachedFile {
  name: string;
  version: string;
  bytes: Buffer;
  etag: string;
  compressed: Partial<Record<Encoding, Promise<Buffer>>>;
}

/** Content-hashed file names, which are safe to cache forever. */
const HASHED = /[-.][0-9a-f]{16,}\./;

/** Serves the built web app. Files are compressed once and cached until they change on disk. */
export class WebApp {
  private readonly cache = new Map<string, CachedFile>();

  private readonly folder: string;

  constructor(folder: string) {
    this.folder = realpathSync.native(folder);
  }

  /** Precompresses the scripts so that the first visit is fast. */
  async warm(): Promise<void> {
    const entries = await readdir(this.folder, { recursive: true, withFileTypes: true }).catch(() => []);
    for (const entry of entries) {
      if (!entry.isFile() || !/\.(html|js|css)$/.test(entry.name)) continue;
      const asset = await this.load(relative(this.folder, join(entry.parentPath, entry.name)));
      if (asset) await compress(asset, 'br');
    }
  }

  /** Paths without a file extension are client-side routes and get index.html. */
  async get(request: IncomingMessage, pathname: string): Promise<HttpResponse | undefined> {
    const name = decode(pathname);
    if (name === undefined) return undefined;
    const asset =
      (name && (await this.load(name))) || (extname(name) ? undefined : await this.load('index.html'));
    if (!asset) return undefined;

    const file = asset.name;
    const headers: Record<string, string> = {
      'Content-Type': contentType(file),
      'Cache-Control': HASHED.test(file) ? 'public, max-age=31536000, immutable' : 'no-cache',
      ETag: asset.etag,
      Vary: 'Accept-Encoding',
    };
    if (request.headers['if-none-match']?.includes(asset.etag)) return { status: 304, headers };
    const accepted = String(request.headers['accept-encoding'] ?? '');
    const encoding = accepted.includes('br') ? 'br' : accepted.includes('gzip') ? 'gzip' : undefined;
    if (!encoding || !isCompressible(file)) return { headers, body: asset.bytes };
    headers['Content-Encoding'] = encoding;
    return { headers, body: await compress(asset, encoding) };
  }

  private async load(requested: string): Promise<CachedFile | undefined> {
    // A file has any number of names, such as "a//b" or, on some disks, "A/b". Each must find the same cached copy.
    const path = await realpath(join(this.folder, requested)).catch(() => undefined);
    if (!path?.startsWith(this.folder + sep)) return undefined;
    const name = relative(this.folder, path);
    const stats = await stat(path).catch(() => undefined);
    if (!stats?.isFile()) return undefined;
    const version = `${stats.mtimeMs}-${stats.size}`;
    const cached = this.cache.get(name);
    if (cached?.version === version) return cached;
    const bytes = name === 'index.html' ? await withWelcome(path) : await readFile(path);
    const etag = `"${createHash('sha256').update(bytes).digest('base64url').slice(0, 22)}"`;
    const asset: CachedFile = { name, version, bytes, etag, compressed: {} };
    this.cache.set(name, asset);
    return asset;
  }
}

/** Adds the note beside the phone frame. It is not part of the build, because only this service has an inbox. */
async function withWelcome(path: string): Promise<Buffer> {
  const [html, font, welcome] = await Promise.all([
    readFile(path, 'utf8'),
    readFile(new URL('../devInbox/font.css', import.meta.url), 'utf8'),
    readFile(new URL('./welcome.html', import.meta.url), 'utf8'),
  ]);
  return Buffer.from(html.replace('</body>', () => `<style>${font}</style>${welcome}</body>`));
}

const compress = (asset: CachedFile, encoding: Encoding): Promise<Buffer> => {
  asset.compressed[encoding] ??= compressors[encoding](asset.bytes);
  return asset.compressed[encoding];
};

function decode(pathname: string): string | undefined {
  try {
    const name = decodeURIComponent(pathname).replace(/^\/+/, '');
    return name.includes('\0') ? undefined : name;
  } catch {
    return undefined;
  }
}
