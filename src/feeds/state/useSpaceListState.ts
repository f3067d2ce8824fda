import { useEffect, useMemo } from 'react';
import type { Analytics } from '#/core/types/Analytics';
import type { SpaceMin } from '#/data/types';
import { useStableCallback } from '#/ui/useStableCallback';
import { resolveSpaceListState, type SpaceListState } from './SpaceListState';

interface Options {
  spaces: readonly SpaceMin[] | null | undefined;
  selectedSpaceID: string | undefined;
  setSelectedSpaceID(id: string | undefined): void;
  analytics: Pick<Analytics, 'logEvent'>;
  /** The name that scroll events carry. */
  feed?: string;
  refetching?: boolean;
}

/** A memoized `resolveSpaceListState`. The automatic first selection is written after the commit. */
export function useSpaceListState(options: Options): SpaceListState | undefined {
  const { spaces, selectedSpaceID, analytics, feed, refetching } = options;
  const select = useStableCallback(options.setSelectedSpaceID);

  const { state, autoSelectedID } = useMemo(() => {
    let autoSelectedID: string | undefined;
    let write = (id: string | undefined) => {
      autoSelectedID = id;
    };
    const state = resolveSpaceListState(
      spaces,
      selectedSpaceID,
      (id) => write(id),
      analytics,
      feed,
      refetching,
    );
    write = select;
    return { state, autoSelectedID };
  }, [spaces, selectedSpaceID, select, analytics, feed, refetching]);

  useEffect(() => {
    if (autoSelectedID) select(autoSelectedID);
  }, [autoSelectedID, select]);
  return state;
}
