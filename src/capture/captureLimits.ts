import { settings } from '#/core/config/settings';
import type { StopScanningReason } from './StopScanningReasons';

/** How long a capture may grow. */
export const captureLimits = {
  /** The least that makes a space, where the flags leave it to the capture. */
  minFrames: 40,
  maxFrames: settings.captureMaxFrames,
  /** In bytes: the rest of the device's storage belongs to the user, and to the upload's archive. */
  leastFreeSpace: settings.captureLeastFreeMegabytes * 1_000_000,
};

export const minFramesOf = (flag: unknown): number =>
  (typeof flag === 'number' && flag) || captureLimits.minFrames;

interface Situation {
  frames?: number;
  freeSpace?: number;
  isInBackground?: boolean;
  hasCameraFailed?: boolean;
}

/** Why a capture has to end now, if it has to. */
export function reasonToStop(situation: Situation): StopScanningReason | undefined {
  const { frames = 0, freeSpace = Number.POSITIVE_INFINITY, isInBackground, hasCameraFailed } = situation;
  if (isInBackground || hasCameraFailed) return 'APP_INTERUPTED';
  if (freeSpace < captureLimits.leastFreeSpace) return 'STORAGE_EXCEEDED';
  return frames >= captureLimits.maxFrames ? 'FRAMES_EXCEEDED' : undefined;
}
