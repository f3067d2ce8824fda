import { OxlError } from './OxlError';

/** Thrown by operations that an implementation does not support. */
export class NotImplementedError extends OxlError {
  override name = 'NotImplementedError';
}
