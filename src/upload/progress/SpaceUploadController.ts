import { type ReactNode, useEffect, useState } from 'react';
import { ANALYTICS_EVENTS } from '#/core/constants/ANALYTICS_EVENTS';
import type { Analytics } from '#/core/types/Analytics';
import type { UploadSession } from '#/core/types/UploadSession';
import { useStableCallback } from '#/ui/useStableCallback';
import {
  getUploadDisplayState,
  nextStage,
  STAGES_BEFORE,
  toPercentage,
  UploadDisplayStates,
  type UploadStage,
} from './uploadStages';

const CONNECTION_ERROR =
  'The connection is not stable enough to complete upload, please try again. If the problem persists, shake your device to report.';

export interface UploadProgress {
  state: UploadStage;
  completedStates: readonly UploadStage[];
  /** The percentage of the current stage. It never falls within a stage. */
  progress: number;
  error: string | null;
}

interface Props {
  uploadState: UploadSession;
  onUploadComplete(): void;
  verboseLogs: boolean;
  analytics: Pick<Analytics, 'logEvent'>;
  children(progress: UploadProgress): ReactNode;
}

/** Maps the changes of a session to the stages of the progress screen. */
export function SpaceUploadController({ uploadState: session, verboseLogs, analytics, ...props }: Props) {
  const [{ initialState }] = useState(() => getUploadDisplayState(session.state));
  const [seen, setSeen] = useState({
    session,
    stage: initialState as UploadStage,
    progress: toPercentage(session.progress),
  });
  if (seen.session !== session) {
    const stage = nextStage(seen.stage, seen.session, session);
    const highest = stage === seen.stage ? seen.progress : 0;
    setSeen({ session, stage, progress: Math.max(highest, toPercentage(session.progress)) });
  }

  const onUploadComplete = useStableCallback(props.onUploadComplete);
  const hasLeftUpload = seen.stage === UploadDisplayStates.PROCESSING && seen.stage !== initialState;
  const hasCompleted = hasLeftUpload && session.state !== 'FAILED';
  useEffect(() => {
    if (hasCompleted) onUploadComplete();
  }, [hasCompleted, onUploadComplete]);

  // After a failed cleanup the space is uploaded, and a retry would create a second one.
  const error = session.state === 'DELETION_FAILED' ? null : session.error;
  useEffect(() => {
    const { identifier, progress } = session;
    if (error) analytics.logEvent(ANALYTICS_EVENTS.UPLOAD_ERROR, { error, identifier, progress });
  });

  return props.children({
    state: seen.stage,
    completedStates: STAGES_BEFORE[seen.stage],
    progress: seen.progress,
    error: error ? (session.refusal ?? (verboseLogs ? `ERROR: ${error}` : CONNECTION_ERROR)) : null,
  });
}
