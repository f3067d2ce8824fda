import { settings } from './settings';

/** Returns the URL of a static asset. The path may have a leading slash; an absolute URL is returned unchanged. */
export function assetUrl(path: string): string {
  return /^https?:\/\//.test(path) ? path : `${settings.assetUrl}/${path.replace(/^\/+/, '')}`;
}
