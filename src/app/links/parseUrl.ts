/**
 * Splits full URLs and bare paths alike with one pattern, and converts the values of the query.
 */
type QueryValue = string | number | boolean;

export interface ParsedUrl {
  paths: string[];
  query: Record<string, QueryValue>;
}

/** Captures the path and the query; the fragment is ignored. */
const URL_PATTERN = /^(?:[a-z][a-z\d+.-]*:)?(?:\/\/[^/?#]*)?([^?#]*)(?:\?([^#]*))?/i;

/**
 * `42` becomes a number, while `-1`, `1.5` and an empty value stay strings.
 */
function parseValue(value: string): QueryValue {
  if (value === 'true' || value === 'false') return value === 'true';
  return /^\d+$/.test(value) ? Number(value) : value;
}

export function parseQuery(url: string): ParsedUrl['query'] {
  // Unlike `parseUrl`, accepts a URL without a path. If a name is repeated, its last value wins.
  const query = new URLSearchParams(URL_PATTERN.exec(url)?.[2] ?? '');
  return Object.fromEntries([...query].map(([name, value]) => [name, parseValue(value)]));
}

/** Throws for a URL without a path. */
export function parseUrl(url: string): ParsedUrl {
  const path = URL_PATTERN.exec(url)?.[1];
  if (!path) throw new Error('The link has no path');
  return { paths: path.split('/').filter(Boolean), query: parseQuery(url) };
}
