import { OxlError } from './OxlError';

/** The key does not exist in the key-value store. */
export class NoSuchKeyError extends OxlError {
  override name = 'NoSuchKeyError';
}
