import { type ReactNode, useContext, useMemo } from 'react';
import { UploadManagerContext } from '#/app/contexts/UploadManagerContext';
import type { UploadSessionState } from '#/core/types/UploadSessionStates';
import { useSpacesTotalCount } from '#/data/spaces/spaceQueries';

const DRAFTS = { filters: { state: 'SPACE_COMPLETE', privacy: 'PRIVATE' } } as const;
const ENDED: readonly UploadSessionState[] = ['FINISHED', 'DELETED', 'DELETION_FAILED'];

/** Counts the user's unpublished spaces: drafts on the server and captures on this device. */
export function PendingSpacesCountContainer({
  children,
}: {
  children: (count: number) => ReactNode;
}): ReactNode {
  const { totalCount } = useSpacesTotalCount({ variables: DRAFTS, fetchPolicy: 'cache-and-network' });
  const { sessions } = useContext(UploadManagerContext);
  const count = totalCount + sessions.filter(({ state }) => !ENDED.includes(state)).length;
  // Upload progress changes the context many times a second.
  return useMemo(() => children(count), [children, count]);
}
