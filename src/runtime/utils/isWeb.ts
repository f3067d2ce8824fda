/** True in the build of the space viewer for desktops and headsets. */
export const isWeb = false;

export function assertIsWeb(): never {
  throw new Error('This module must be imported under web only');
}
