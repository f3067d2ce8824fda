/** Whether this is the web-only build, which includes modules unavailable on native. */
export const isWeb = false;

export function assertIsWeb(): never {
  throw new Error('This module must be imported under web only');
}
