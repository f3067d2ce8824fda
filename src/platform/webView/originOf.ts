import { isHttpUrl } from './isHttpUrl';

/** Returns the origin of a web page's URL, or undefined for any other URL. */
export const originOf = (url: string | undefined): string | undefined =>
  url && isHttpUrl(url) ? new URL(url).origin : undefined;
