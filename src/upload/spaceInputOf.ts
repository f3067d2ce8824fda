import type { SpaceCreationState } from '#/core/types/UploadSession';
import type { SpaceInput } from '#/data/schema';
import { uuid } from '#/platform/uuid';

function required<T>(value: T | null | undefined, message: string): T {
  if (value === null || value === undefined || value === '') throw new Error(message);
  return value;
}

/** The space that a capture becomes: a draft, until its creator publishes it. */
export function spaceInputOf(capture: SpaceCreationState, withoutPOI: boolean): SpaceInput {
  const { poi, place, latitude, longitude, published } = capture;
  const id = uuid.random();
  // The position of a capture without a stored record.
  const isUnlocated = latitude === 0 && longitude === 0;
  return {
    id,
    name: required(capture.name, 'no name'),
    roomName: id,
    sessionID: required(capture.sessionID, 'no session id'),
    ...(!isUnlocated && { latitude, longitude }),
    pointOfInterest: withoutPOI ? poi : required(poi, 'no poi'),
    place: withoutPOI ? place : required(place, 'no place'),
    published,
    privacy: 'PRIVATE',
  };
}
