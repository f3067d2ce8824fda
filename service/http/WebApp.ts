import { createHash } from 'node:crypto';
import { readdir, readFile, stat } from 'node:fs/promises';
import type { IncomingMessage } from 'node:http';
import { extname, join, relative, sep } from 'node:path';
import { promisify } from 'node:util';
import { brotliCompress, constants, gzip } from 'node:zlib';
import { contentType, isText } from './contentTypes';
import type { Reply } from './Reply';

const compressors = {
  br: (bytes: Buffer) =>
    promisify(brotliCompress)(bytes, {
      params: { [constants.BROTLI_PARAM_QUALITY]: 6, [constants.BROTLI_PARAM_SIZE_HINT]: bytes.length },
    }),
  gzip: (bytes: Buffer) => promisify(gzip)(bytes, { level: 6 }),
};
type Encoding = keyof typeof compressors;

interface Page {
  name: string;
  version: string;
  bytes: Buffer;
  etag: string;
  packed: Partial<Record<Encoding, Promise<Buffer>>>;
}

/** The bundler puts a hash of the content into the names of files that never change. */
const HASHED = /[-.][0-9a-f]{16,}\./;

/** Serves the built web app. Files are packed once and kept in memory until they change on disk. */
export class WebApp {
  private readonly pages = new Map<string, Page>();

  constructor(private readonly folder: string) {}

  /** Packs the scripts before the first visitor asks for them. */
  async warm(): Promise<void> {
    const entries = await readdir(this.folder, { recursive: true, withFileTypes: true }).catch(() => []);
    for (const entry of entries) {
      if (!entry.isFile() || !/\.(html|js|css)$/.test(entry.name)) continue;
      const page = await this.load(relative(this.folder, join(entry.parentPath, entry.name)));
      if (page) await pack(page, 'br');
    }
  }

  /** A path without an ending belongs to the app itself, which reads it once it runs. */
  async get(request: IncomingMessage, pathname: string): Promise<Reply | undefined> {
    const name = decode(pathname);
    if (name === undefined) return undefined;
    const page =
      (name && (await this.load(name))) || (extname(name) ? undefined : await this.load('index.html'));
    if (!page) return undefined;

    const file = page.name;
    const headers: Record<string, string> = {
      'Content-Type': contentType(file),
      'Cache-Control': HASHED.test(file) ? 'public, max-age=31536000, immutable' : 'no-cache',
      ETag: page.etag,
      Vary: 'Accept-Encoding',
    };
    if (request.headers['if-none-match']?.includes(page.etag)) return { status: 304, headers };
    const accepted = String(request.headers['accept-encoding'] ?? '');
    const encoding = accepted.includes('br') ? 'br' : accepted.includes('gzip') ? 'gzip' : undefined;
    if (!encoding || !isText(file)) return { headers, body: page.bytes };
    headers['Content-Encoding'] = encoding;
    return { headers, body: await pack(page, encoding) };
  }

  private async load(name: string): Promise<Page | undefined> {
    const path = join(this.folder, name);
    if (!path.startsWith(this.folder + sep)) return undefined;
    const found = await stat(path).catch(() => undefined);
    if (!found?.isFile()) return undefined;
    const version = `${found.mtimeMs}-${found.size}`;
    const known = this.pages.get(name);
    if (known?.version === version) return known;
    const bytes = await readFile(path);
    const etag = `"${createHash('sha256').update(bytes).digest('base64url').slice(0, 22)}"`;
    const page: Page = { name, version, bytes, etag, packed: {} };
    this.pages.set(name, page);
    return page;
  }
}

const pack = (page: Page, encoding: Encoding): Promise<Buffer> => {
  page.packed[encoding] ??= compressors[encoding](page.bytes);
  return page.packed[encoding];
};

function decode(pathname: string): string | undefined {
  try {
    const name = decodeURIComponent(pathname).replace(/^\/+/, '');
    return name.includes('\0') ? undefined : name;
  } catch {
    return undefined;
  }
}
