import type { Analytics } from '#/core/types/Analytics';
import type { SpaceMin } from '#/data/types';

/** The spaces of a feed and its selection. The selected id itself lives in the screen props. */
export interface SpaceListState {
  spaces: readonly SpaceMin[];
  /** 0 when nothing is selected or the selected id is not in the list. */
  selectedSpaceIndex: number;
  getSelectedSpace(): SpaceMin | undefined;
  /** Throws for an index outside the list. */
  setSelectedSpaceIndex(index: number): void;
  clearSelectedSpaceIndex(): void;
}

/** Builds the state of a non-empty list. Selects the first space at once if none is, except during a refetch. */
export function resolveSpaceListState(
  spaces: readonly SpaceMin[] | null | undefined,
  selectedSpaceID: string | undefined,
  setSelectedSpaceID: (id: string | undefined) => void,
  analytics: Pick<Analytics, 'logEvent'>,
  feed?: string,
  refetching = false,
): SpaceListState | undefined {
  if (!spaces?.[0]) return undefined;
  const previousIndex = spaces.findIndex(({ id }) => id === selectedSpaceID);
  if (!selectedSpaceID && !refetching) setSelectedSpaceID(spaces[0].id);

  return {
    spaces,
    selectedSpaceIndex: Math.max(0, previousIndex),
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
