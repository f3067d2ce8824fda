import type { AllowedHosts } from '../http/AllowedHosts';
import { HttpError } from '../http/HttpError';

/** Stands for "<origin>/static/" in stored scenes, so that they survive a change of port or hostname. */
export const STATIC_URL_MARKER = 'plenoro-static:/';

const STATIC_URL = /(http:\/\/[\w.:[\]-]{1,260})\/static\//g;
const MAX_EXPANDED_BYTES = 128 * 1024 * 1024;
const MAX_ORIGINS = 100;

// Latin-1 maps bytes to characters one to one, so everything but the URLs is preserved exactly.
const decode = (bytes: Uint8Array): string =>
  Buffer.from(bytes.buffer, bytes.byteOffset, bytes.byteLength).toString('latin1');

const portOf = (origin: string): string | undefined => /:(\d+)$/.exec(origin)?.[1];

/** Replaces the service's asset URLs with the marker, including those a peer added under another hostname. */
export function collapseStaticUrls(value: Buffer, origin: string, hosts: AllowedHosts): Buffer {
  if (!value.includes('/static/')) return value;
  const isOwn = new Map([[origin, true]]);
  const collapsed = decode(value).replace(STATIC_URL, (url, other: string) => {
    if (!isOwn.has(other) && isOwn.size < MAX_ORIGINS) {
      isOwn.set(other, portOf(other) === portOf(origin) && hosts.isThisMachine(other));
    }
    return isOwn.get(other) ? STATIC_URL_MARKER : url;
  });
  return Buffer.from(collapsed, 'latin1');
}

/** Replaces the marker with the asset URL under the client's origin. */
export function expandStaticUrls(value: Uint8Array, origin: string): Uint8Array {
  const parts = decode(value).split(STATIC_URL_MARKER);
  if (parts.length === 1) return value;
  if (value.length + parts.length * origin.length > MAX_EXPANDED_BYTES) {
    throw new HttpError(413, 'This blob has too many asset URLs.');
  }
  return Buffer.from(parts.join(`${origin}/static/`), 'latin1');
}
