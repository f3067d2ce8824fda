import type { UploadSession } from '#/core/types/UploadSession';
import type { UploadSessionState } from '#/core/types/UploadSessionStates';

export const UploadDisplayStates = {
  PREPARING: 'Preparing',
  UPLOADING: 'Upload',
  PROCESSING: 'Processing',
} as const;

export type UploadStage = (typeof UploadDisplayStates)[keyof typeof UploadDisplayStates];

const { PREPARING, UPLOADING, PROCESSING } = UploadDisplayStates;

const ENDED: readonly UploadSessionState[] = ['FINISHED', 'FAILED', 'DELETING', 'DELETED', 'DELETION_FAILED'];

export const STAGES_BEFORE: Record<UploadStage, readonly UploadStage[]> = {
  [PREPARING]: [],
  [UPLOADING]: [PREPARING],
  [PROCESSING]: [PREPARING, UPLOADING],
};

/** Returns the stage at which the progress screen opens for a session. */
export function getUploadDisplayState(state: UploadSessionState) {
  const initialState = ENDED.includes(state) ? PROCESSING : state === 'UPLOADING' ? UPLOADING : PREPARING;
  return { initialState, completedStates: STAGES_BEFORE[initialState] };
}

type Session = Pick<UploadSession, 'state'> | undefined;

/** @public */
export const checkPassedUploadState = (
  state: UploadSessionState,
  previous: Session,
  current: Session,
): boolean => previous?.state === state && !!current && current.state !== state;

/** Returns the stage after a change of the session. */
export function nextStage(stage: UploadStage, previous: Session, current: Session): UploadStage {
  // A fast upload can pass through several states between two renders.
  if (current?.state === 'FINISHED' || checkPassedUploadState('UPLOADING', previous, current))
    return PROCESSING;
  if (current?.state === 'UPLOADING' || checkPassedUploadState('BLOCKING_UPLOAD', previous, current))
    return UPLOADING;
  return stage;
}

/** Progress is reported as a fraction or as a percentage. 1 counts as a percentage. */
export function toPercentage(progress: number | null): number {
  const value = progress ?? 0;
  return value > 0 && value < 1 ? value * 100 : value;
}

/** Returns the percentage of the upload step: preparing is its first quarter. */
export function uploadStepProgress(stage: UploadStage, progress: number): number {
  if (stage === PROCESSING) return 100;
  return stage === PREPARING ? 0.25 * progress : 25 + 0.75 * progress;
}
