/** Whether this is the build for web pages alone, with modules that a phone cannot have. */
export const isWeb = false;

export function assertIsWeb(): never {
  throw new Error('This module must be imported under web only');
}
