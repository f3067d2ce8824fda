import type { ARSessionState } from '#/app/contexts/ARContext';
import { captureLimits } from './captureLimits';

export interface CaptureStatus {
  tracking: Pick<ARSessionState, 'state' | 'reason'> | null;
  isInterrupted: boolean;
  /** Null while nothing is recorded. */
  frames: number | null;
  minFrames: number;
  /** The user's first captures are guided step by step. */
  isGuided: boolean;
  /** Whether the user knows that a capture may continue past the minimum. */
  knowsExtraScanning: boolean;
}

const TRACKING_HINTS = new Map([
  ['excessiveMotion', 'Slow down, the image is blurry'],
  ['insufficientFeatures', 'Point at something with more detail'],
  ['initializing', 'Move a little from side to side'],
]);

const STEPS = [
  'Walk slowly around the place',
  'Show the walls from top to bottom',
  'Now the corners and the floor',
  'Come back to where you began',
];

/** Returns a one-line hint for the next step. */
export function guidanceFor(status: CaptureStatus): string {
  const { tracking, isInterrupted, frames, minFrames, isGuided, knowsExtraScanning } = status;
  if (isInterrupted) return 'Paused until the camera is back';
  if (tracking?.state === 'limited') {
    return TRACKING_HINTS.get(tracking.reason) ?? 'Go back to where you just were';
  }
  if (tracking?.state !== 'normal') return '';
  if (frames === null) return isGuided ? 'Press record, then walk slowly' : 'Press record when you are ready';
  if (frames > captureLimits.maxFrames * 0.9) return 'Almost full, finish your walk';
  if (frames >= minFrames) {
    return knowsExtraScanning ? 'Press stop when you have it all' : 'Ready to stop, or walk on for more';
  }
  return STEPS[isGuided ? Math.floor((frames / minFrames) * STEPS.length) : 0] as string;
}
