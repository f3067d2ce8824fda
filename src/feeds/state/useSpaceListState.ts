/*
 * Connects the pure list resolver to React. Rendering computes the state and notes any automatic
 * selection; effects then record what was shown and write that selection. The recorded position
 * feeds the next computation, so a removed space can be replaced by its neighbour.
 */
import { useEffect, useMemo, useRef } from 'react';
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
  /** The list may still change. */
  loading?: boolean;
}

/** A memoized `resolveSpaceListState`. An automatic selection is written after the commit. */
export function useSpaceListState(options: Options): SpaceListState | undefined {
  const { spaces, selectedSpaceID, analytics, feed, refetching, loading } = options;
  const select = useStableCallback(options.setSelectedSpaceID);
  const shown = useRef({ firstID: '', index: 0 });

  const { state, autoSelectedID } = useMemo(() => {
    let autoSelectedID: string | undefined;
    // The resolver may select while rendering, when the owner's state must not be set. The id is
    // therefore only captured here, and later calls on the returned state go straight to select.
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
      // A list with another first space starts at the top.
      { loading, shownIndex: shown.current.firstID === spaces?.[0]?.id ? shown.current.index : 0 },
    );
    write = select;
    return { state, autoSelectedID };
  }, [spaces, selectedSpaceID, select, analytics, feed, refetching, loading]);

  useEffect(() => {
    if (state) shown.current = { firstID: state.spaces[0]?.id ?? '', index: state.selectedSpaceIndex };
  }, [state]);

  useEffect(() => {
    // Once the id is selected, the next state has no automatic selection, so the same id can be
    // written again later.
    if (autoSelectedID) select(autoSelectedID);
  }, [autoSelectedID, select]);
  return state;
}
