import { join, sep } from 'node:path';
import { HttpError } from './HttpError';

/** Resolves a client-supplied file name, rejecting path traversal. */
export function pathWithin(folder: string, name: string): string {
  const path = join(folder, name);
  if (!path.startsWith(folder + sep) || path.includes('\0')) {
    throw new HttpError(404, 'There is no such file.');
  }
  return path;
}
