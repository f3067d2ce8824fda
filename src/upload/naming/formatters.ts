import type { CapturePlace, PointOfInterest } from '#/core/types/UploadSession';
import type { PlaceDetails } from '#/platform/placeSearch/types';

const STOP_MESSAGES = new Map<unknown, string>([
  ['FRAMES_EXCEEDED', 'Your capture has stopped because you hit the current capturing limit.'],
  [
    'STORAGE_EXCEEDED',
    'Your capture has stopped due to available storage space.\nUpload your offline Spaces to free up more storage.',
  ],
  ['APP_INTERUPTED', 'Your capture has stopped because the app has been backgrounded.'],
  [
    'CAMERA_FAILED',
    'Your capture has stopped because the camera was switched off.\nThe part until then was saved.',
  ],
  [
    'RECORDING_FAILED',
    'Your capture has stopped because it could no longer be stored.\nThe part until then was saved.',
  ],
]);

/** Explains why a capture stopped, unless the user stopped it. */
export const formatScanningError = (reason?: string | null): string | null =>
  STOP_MESSAGES.get(reason) ?? null;

const namedPosition = ({ place_id, name, geometry: { location } }: PlaceDetails) => ({
  id: place_id,
  name,
  latitude: location.lat,
  longitude: location.lng,
});

export function formatPOI(details: PlaceDetails): PointOfInterest {
  const component = (type: string) => details.address_components?.find(({ types }) => types.includes(type));
  return {
    ...namedPosition(details),
    city: component('locality')?.long_name ?? '',
    state: component('administrative_area_level_1')?.short_name ?? '',
  };
}

export const formatPlace = (details: PlaceDetails): CapturePlace => ({
  ...namedPosition(details),
  address: details.formatted_address,
});
