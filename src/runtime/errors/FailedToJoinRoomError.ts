import { OxlError } from './OxlError';

/** Joining a room or loading its scene failed. */
export class FailedToJoinRoomError extends OxlError {
  override name = 'FailedToJoinRoomError';
}
