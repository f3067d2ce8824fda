import { type ReactNode, useContext, useMemo } from 'react';
import { UploadManagerContext } from '#/app/contexts/UploadManagerContext';
import type { UploadSession } from '#/core/types/UploadSession';

interface Props {
  children(sessions: readonly UploadSession[]): ReactNode;
}

/** Passes the local captures to its child, and shields it from upload progress events. */
export function CaptureSessions({ children }: Props): ReactNode {
  const { sessions } = useContext(UploadManagerContext);
  const version = JSON.stringify(sessions.map(({ progress: _, ...session }) => session));
  // biome-ignore lint/correctness/useExhaustiveDependencies: `version` covers everything but the progress
  const stable = useMemo(() => sessions, [version]);
  return useMemo(() => children(stable), [children, stable]);
}
