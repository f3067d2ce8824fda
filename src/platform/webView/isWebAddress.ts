/** Links bring addresses in from outside: a script or a file among them is never opened. */
export function isWebAddress(uri: string): boolean {
  try {
    return /^https?:$/.test(new URL(uri).protocol);
  } catch {
    return false;
  }
}
