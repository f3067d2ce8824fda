import { join, sep } from 'node:path';
import { HttpFailure } from './HttpFailure';

/** The path of a file that the caller names. No name leads out of the folder. */
export function pathWithin(folder: string, name: string): string {
  const path = join(folder, name);
  if (!path.startsWith(folder + sep) || path.includes('\0')) {
    throw new HttpFailure(404, 'There is no such file.');
  }
  return path;
}
