import { SpaceMinByID } from '#/data/documents/spaces';
import { useSpaceByID } from '#/data/spaces/spaceQueries';

/** Reads a space and, for a remix, its parent. */
export function useSpaceWithParent(spaceID: string) {
  const result = useSpaceByID({ spaceID, query: SpaceMinByID });
  const parent = useSpaceByID({ spaceID: result.space?.remixParentID, query: SpaceMinByID });
  return { ...result, parent: parent.space ?? null };
}
