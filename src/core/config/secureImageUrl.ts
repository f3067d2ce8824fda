import { settings } from './settings';

/** Upgrades an image URL to HTTPS. The service's own URLs stay as they are, since a local service has no TLS. */
export function secureImageUrl(url: string): string {
  const isOwn = [settings.service, settings.imageUrl].some((base) => url.startsWith(`${base}/`));
  return isOwn ? url : url.replace('http:', 'https:');
}
