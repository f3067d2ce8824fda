/** Adds a link's identifier and app path as one parameter: text messages carry it unescaped, so it has no "&". */
export function withInvite(url: string, id: string, path: string): string {
  return `${url}?invite=${encodeURIComponent(id + path).replaceAll('%2F', '/')}`;
}

/** Returns the link parameters that `withInvite` put into a URL, if any. */
export function readInvite(url: string): Record<string, string> | undefined {
  const value = new URLSearchParams(/\?([^#]*)/.exec(url)?.[1]).get('invite');
  const [, id, path] = /^([^/]+)(\/.*)$/.exec(value ?? '') ?? [];
  return id && path ? { $canonical_identifier: id, $deeplink_path: path } : undefined;
}
