/** Why a capture ended. */
export const StopScanningReasons = {
  NORMAL: 'NORMAL',
  FRAMES_EXCEEDED: 'FRAMES_EXCEEDED',
  STORAGE_EXCEEDED: 'STORAGE_EXCEEDED',
  APP_INTERUPTED: 'APP_INTERUPTED',
  CAMERA_FAILED: 'CAMERA_FAILED',
  RECORDING_FAILED: 'RECORDING_FAILED',
} as const;

/**
 * Derived from the keys above, so a new reason is added in one place.
 */
export type StopScanningReason = keyof typeof StopScanningReasons;
