import { OxlError } from '../../errors/OxlError';

/** A value cannot be written, or a text does not hold what is asked of it. */
export class SerializationError extends OxlError {
  override name = 'SerializationError';
}
