/** Why a capture ended. */
export const StopScanningReasons = {
  NORMAL: 'NORMAL',
  FRAMES_EXCEEDED: 'FRAMES_EXCEEDED',
  STORAGE_EXCEEDED: 'STORAGE_EXCEEDED',
  APP_INTERUPTED: 'APP_INTERUPTED',
} as const;

export type StopScanningReason = keyof typeof StopScanningReasons;
