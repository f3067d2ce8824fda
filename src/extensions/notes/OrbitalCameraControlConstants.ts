/** Gesture factors of the orbit camera, shared with the crop camera. Screen units run from -1 to 1. */
export const OrbitalCameraControlConstants = {
  /** Radians of azimuth per screen unit. */
  HORIZONTAL_ROTATE_FACTOR: 1.5,
  /** Radians of polar angle per screen unit. */
  VERTICAL_ROTATE_FACTOR: 1.5,
  /** Change of the zoom factor per screen unit of finger spacing. */
  PINCH_ZOOM_FACTOR: 1,
  /** Zooming in stops within this distance of the pivot, in metres. */
  MIN_ZOOM: 0.3,
  POSITIVE_WHEEL_ZOOM_FACTOR: 1.05,
  NEGATIVE_WHEEL_ZOOM_FACTOR: 0.95,
} as const;
