import { OxlError } from './OxlError';

/** A key-value store holds nothing under the key. */
export class NoSuchKeyError extends OxlError {
  override name = 'NoSuchKeyError';
}
