import { setFlagsFromString } from 'node:v8';
import { runInNewContext } from 'node:vm';

/**
 * Lets the files of closed databases be deleted on Windows, which deletes no open file: they stay open until the
 * prepared statements are garbage collected.
 */
export async function releaseFiles(): Promise<void> {
  if (process.platform !== 'win32') return;
  setFlagsFromString('--expose-gc');
  runInNewContext('gc')();
  await new Promise(setImmediate);
}
