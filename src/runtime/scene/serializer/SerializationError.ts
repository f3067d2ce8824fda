import { OxlError } from '../../errors/OxlError';

/** A value cannot be serialized, or a payload does not have the expected shape. */
export class SerializationError extends OxlError {
  override name = 'SerializationError';
}
