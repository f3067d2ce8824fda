/** The units in which a drag is measured. */
export const DragDisplacementThresholdTypes = {
  Pixels: 'Pixels',
  NormalizedScreenCoordinates: 'NormalizedScreenCoordinates',
  /** Any movement is a drag. */
  Instant: 'Instant',
} as const;
export type DragDisplacementThresholdType =
  (typeof DragDisplacementThresholdTypes)[keyof typeof DragDisplacementThresholdTypes];

export const DragDisplacementConstants = {
  THRESHOLD_PIXELS: 20,
  THRESHOLD_NORMALIZED_SCREEN_COORDINATES: 0.04,
  THRESHOLD_INSTANT: 0,
  /** The id of the single pointer; touch ids are never strings. */
  POINTER_IDENTIFIER: 'POINTER',
} as const;

const THRESHOLDS = new Map<string, number>([
  [DragDisplacementThresholdTypes.Pixels, DragDisplacementConstants.THRESHOLD_PIXELS],
  [
    DragDisplacementThresholdTypes.NormalizedScreenCoordinates,
    DragDisplacementConstants.THRESHOLD_NORMALIZED_SCREEN_COORDINATES,
  ],
]);

/** How far a pointer moves before its gesture is a drag. @public */
export function getDragDisplacementThreshold(type: string): number {
  return THRESHOLDS.get(type) ?? DragDisplacementConstants.THRESHOLD_INSTANT;
}

export function getDragDisplacementThresholdSq(type: string): number {
  return getDragDisplacementThreshold(type) ** 2;
}
