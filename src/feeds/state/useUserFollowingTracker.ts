import { useEffect, useRef } from 'react';
import { store } from '#/platform/store';
import type { Store } from '#/platform/store/types';
import { ChannelLogger } from '#/runtime/logging/log';
import { useStableCallback } from '#/ui/useStableCallback';

const log = new ChannelLogger('Feed');

export const FLAG_NAME = 'user_following_zero_users';

interface Options {
  user: { following?: { totalCount: number } | null } | null | undefined;
  onChangeToOrFromZero(): void;
  storage?: Pick<Store, 'get' | 'set'>;
  updateDelayMs?: number;
}

/** Reports that the user follows their first account or no longer any, even if that happened while unmounted. */
export function useUserFollowingTracker({
  user,
  onChangeToOrFromZero,
  storage = store,
  updateDelayMs = 1000,
}: Options): void {
  const count = user?.following?.totalCount;
  const notify = useStableCallback(onChangeToOrFromZero);
  const lastCount = useRef(count);

  useEffect(() => {
    const warn = (error: unknown) => log.warn('Failed to access the stored following state', error);
    storage.get(FLAG_NAME).then((stored) => {
      const current = lastCount.current;
      if (current !== undefined && (stored === 'true') !== (current === 0)) notify();
    }, warn);
    return () => {
      storage.set(FLAG_NAME, JSON.stringify(lastCount.current === 0)).catch(warn);
    };
  }, [storage, notify]);

  useEffect(() => {
    const previous = lastCount.current;
    lastCount.current = count;
    // Not cleared on unmount: by the next mount the stored flag already says that nothing has changed.
    if (previous !== count && (previous === 0 || count === 0)) setTimeout(notify, updateDelayMs);
  }, [count, notify, updateDelayMs]);
}
