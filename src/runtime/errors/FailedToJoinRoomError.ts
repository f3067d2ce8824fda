import { OxlError } from './OxlError';

/** A room cannot be joined, or its scene not be had. */
export class FailedToJoinRoomError extends OxlError {
  override name = 'FailedToJoinRoomError';
}
