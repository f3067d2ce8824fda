import { settings } from '#/core/config/settings';
import type { StopScanningReason } from './StopScanningReasons';

/** The limits of a capture. */
export const captureLimits = {
  /** The minimum for a space, unless a flag sets it. */
  minFrames: 40,
  maxFrames: settings.captureMaxFrames,
  /** In bytes: reserved for the user and for the upload's archive. */
  minFreeSpace: settings.captureMinFreeMegabytes * 1_000_000,
};

export const minFramesOf = (flag: unknown): number =>
  (typeof flag === 'number' && flag) || captureLimits.minFrames;

interface StopConditions {
  frames?: number;
  freeSpace?: number;
  isInBackground?: boolean;
  hasCameraFailed?: boolean;
  hasRecordingFailed?: boolean;
}

/** Returns the reason why the capture must stop now, if any. */
export function getStopReason(conditions: StopConditions): StopScanningReason | undefined {
  const { frames = 0, freeSpace = Number.POSITIVE_INFINITY } = conditions;
  if (conditions.hasRecordingFailed) return 'RECORDING_FAILED';
  if (conditions.hasCameraFailed) return 'CAMERA_FAILED';
  if (conditions.isInBackground) return 'APP_INTERUPTED';
  if (freeSpace < captureLimits.minFreeSpace) return 'STORAGE_EXCEEDED';
  return frames >= captureLimits.maxFrames ? 'FRAMES_EXCEEDED' : undefined;
}
