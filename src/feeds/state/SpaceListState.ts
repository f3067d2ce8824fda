import type { Analytics } from '#/core/types/Analytics';
import type { SpaceMin } from '#/data/types';

/** The spaces of a feed and its selection. The selected id itself lives in the screen props. */
export interface SpaceListState {
  spaces: readonly SpaceMin[];
  /** The index of the space on screen, even if none is selected or the selected id is not in the list. */
  selectedSpaceIndex: number;
  getSelectedSpace(): SpaceMin | undefined;
  /** Throws for an index outside the list. */
  setSelectedSpaceIndex(index: number): void;
  clearSelectedSpaceIndex(): void;
}

interface Progress {
  /** The selected space may still arrive. */
  loading?: boolean;
  /** The index of the space that was last on screen. */
  shownIndex?: number;
}

/**
 * Builds the state of a non-empty list. Selects the first space at once if none is, except during a refetch. If the
 * selected space is not in a loaded list, selects the one that has taken its place on screen.
 */
export function resolveSpaceListState(
  spaces: readonly SpaceMin[] | null | undefined,
  selectedSpaceID: string | undefined,
  setSelectedSpaceID: (id: string | undefined) => void,
  analytics: Pick<Analytics, 'logEvent'>,
  feed?: string,
  refetching = false,
  { loading = refetching, shownIndex = 0 }: Progress = {},
): SpaceListState | undefined {
  if (!spaces?.[0]) return undefined;
  const previousIndex = spaces.findIndex(({ id }) => id === selectedSpaceID);
  const isMissing = Boolean(selectedSpaceID) && previousIndex < 0;
  const selectedSpaceIndex = isMissing ? Math.min(shownIndex, spaces.length - 1) : Math.max(0, previousIndex);
  if (isMissing ? !loading : !selectedSpaceID && !refetching) {
    setSelectedSpaceID(spaces[selectedSpaceIndex]?.id);
  }

  return {
    spaces,
    selectedSpaceIndex,
    getSelectedSpace: () => spaces[previousIndex],
    setSelectedSpaceIndex(index) {
      const space = spaces[index];
      if (!space) throw new Error('Misuse of setSelectedSpaceIndex');
      const direction = previousIndex > index ? 'up' : 'down';
      analytics.logEvent('scroll', { direction, ...(feed && { feed }), space_id: space.id });
      setSelectedSpaceID(space.id);
    },
    clearSelectedSpaceIndex: () => setSelectedSpaceID(undefined),
  };
}

/** The state of a feed that shows one space, or none. */
export function resolveSingletonSpaceListState(space: SpaceMin | null | undefined): SpaceListState {
  return {
    spaces: space ? [space] : [],
    selectedSpaceIndex: space ? 0 : -1,
    getSelectedSpace: () => space ?? undefined,
    setSelectedSpaceIndex() {},
    clearSelectedSpaceIndex() {},
  };
}
