/** Links are untrusted input: script and file URLs are never opened. */
export function isHttpUrl(uri: string): boolean {
  try {
    return /^https?:$/.test(new URL(uri).protocol);
  } catch {
    return false;
  }
}
