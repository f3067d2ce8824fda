import type { AllowedHosts } from '../http/AllowedHosts';
import type { BodyFilter } from '../http/body';

/** The placeholder for "<origin>/static/" in stored scenes, so that they survive a change of port or hostname. */
export const STATIC_URL_MARKER = 'plenoro-static:/';

const MARKER = new RegExp(STATIC_URL_MARKER, 'g');
/** Never shorter than the marker, so collapsing never makes a scene longer. */
const STATIC_URL = /http:\/\/[\w.:[\]-]{1,260}\/static\//g;
const MAX_MATCH_LENGTH = 300;
const MAX_ORIGINS = 100;

type Chunks = AsyncIterable<Uint8Array>;

// Latin-1 maps bytes to characters one to one, so everything but the URLs is preserved exactly.
const decode = (bytes: Uint8Array): string =>
  Buffer.from(bytes.buffer, bytes.byteOffset, bytes.byteLength).toString('latin1');

/** `String.replace` for a stream. The tail of each chunk is buffered, as a match may continue in the next. */
async function* replaceAll(chunks: Chunks, pattern: RegExp, replace: (match: string) => string) {
  let rest = '';
  for await (const chunk of chunks) {
    const text = rest + decode(chunk);
    const tailStart = text.length - MAX_MATCH_LENGTH;
    let replaced = '';
    let position = 0;
    for (const { 0: match, index } of text.matchAll(pattern)) {
      if (index >= tailStart) break;
      replaced += text.slice(position, index) + replace(match);
      position = index + match.length;
    }
    const end = Math.max(position, tailStart);
    rest = text.slice(end);
    yield Buffer.from(replaced + text.slice(position, end), 'latin1');
  }
  yield Buffer.from(rest.replace(pattern, replace), 'latin1');
}

const portOf = (url: string): string | undefined => /:(\d+)\/static\/$/.exec(url)?.[1];

/** Replaces the service's asset URLs with the marker, including those a peer added under another hostname. */
export function collapseStaticUrls(origin: string, hosts: AllowedHosts): BodyFilter {
  const own = `${origin}/static/`;
  const isOwn = new Map([[own, true]]);
  return (chunks) =>
    replaceAll(chunks, STATIC_URL, (url) => {
      if (!isOwn.has(url) && isOwn.size < MAX_ORIGINS) {
        isOwn.set(url, portOf(url) === portOf(own) && hosts.isThisMachine(url));
      }
      return isOwn.get(url) ? STATIC_URL_MARKER : url;
    });
}

/** Replaces the marker with the asset URL under the client's origin. */
export const expandStaticUrls = (chunks: Chunks, origin: string): AsyncIterable<Buffer> =>
  replaceAll(chunks, MARKER, () => `${origin}/static/`);
