import type { ReactNode } from 'react';
import { SpaceMinByID } from '#/data/documents/spaces';
import { useSpaceByID } from '#/data/spaces/spaceQueries';
import type { SpaceMin } from '#/data/types';

interface Props {
  spaceID: string;
  children(result: ReturnType<typeof useSpaceByID<SpaceMin>>, parent: SpaceMin | null): ReactNode;
}

/** Reads a space and, for a remix, its parent. */
export function SpaceWithParentLoader({ spaceID, children }: Props) {
  const result = useSpaceByID({ spaceID, query: SpaceMinByID });
  const parent = useSpaceByID({ spaceID: result.space?.remixParentID, query: SpaceMinByID });
  return children(result, parent.space ?? null);
}
