import { OxlError } from './OxlError';

/** For operations that a variant does not offer. */
export class NotImplementedError extends OxlError {
  override name = 'NotImplementedError';
}
