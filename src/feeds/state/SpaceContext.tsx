import { createContext, type ReactNode, useEffect, useMemo, useState } from 'react';
import { ChannelLogger } from '#/runtime/logging/log';
import { BlockedSpaces } from './BlockedSpaces';

const log = new ChannelLogger('BlockedSpaces');

interface SpaceContextValue {
  blockedSpaces: readonly string[];
  /** Hides the space at once, and resolves when the block is stored. */
  blockSpaceById(id: string): Promise<void>;
}

/** Outside a container a block is only stored; the main feeds hide the space when they are shown again. */
export const SpaceContext = createContext<SpaceContextValue>({
  blockedSpaces: [],
  blockSpaceById: (id) => BlockedSpaces.blockSpaceById(id),
});

/** Provides the blocked spaces of this device. */
export function SpaceContextContainer({ children }: { children?: ReactNode }) {
  const [stored, setStored] = useState(BlockedSpaces.lastKnown);
  // Kept apart, so that a slow load cannot undo a block.
  const [added, setAdded] = useState<readonly string[]>([]);
  useEffect(() => {
    BlockedSpaces.getAllSpacesBlockedById().then(setStored, (error) =>
      log.warn('Failed to load the blocked spaces', error),
    );
  }, []);

  const value = useMemo(
    (): SpaceContextValue => ({
      blockedSpaces: [...stored, ...added],
      blockSpaceById(id) {
        setAdded((ids) => [...ids, id]);
        return BlockedSpaces.blockSpaceById(id);
      },
    }),
    [stored, added],
  );
  return <SpaceContext value={value}>{children}</SpaceContext>;
}
