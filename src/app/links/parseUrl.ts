export type QueryValue = string | number | boolean;

export interface ParsedUrl {
  paths: string[];
  query: Record<string, QueryValue>;
}

/** Captures the path and the query; the fragment is ignored. */
const PARTS = /^(?:[a-z][a-z\d+.-]*:)?(?:\/\/[^/?#]*)?([^?#]*)(?:\?([^#]*))?/i;

function read(text: string): QueryValue {
  if (text === 'true' || text === 'false') return text === 'true';
  return /^\d+$/.test(text) ? Number(text) : text;
}

export function parseQuery(url: string): ParsedUrl['query'] {
  const query = new URLSearchParams(PARTS.exec(url)?.[2] ?? '');
  return Object.fromEntries([...query].map(([name, text]) => [name, read(text)]));
}

/** Throws for a URL without a path. */
export function parseUrl(url: string): ParsedUrl {
  const path = PARTS.exec(url)?.[1];
  if (!path) throw new Error('The link has no path');
  return { paths: path.split('/').filter(Boolean), query: parseQuery(url) };
}
