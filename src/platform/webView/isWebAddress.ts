/** Links are untrusted input: script and file URLs are never opened. */
export function isWebAddress(uri: string): boolean {
  try {
    return /^https?:$/.test(new URL(uri).protocol);
  } catch {
    return false;
  }
}
