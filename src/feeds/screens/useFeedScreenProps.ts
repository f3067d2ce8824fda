import { useMemo } from 'react';
import type { FeedParams } from '#/app/navigation/mainScreens';
import type { Navigator } from '#/core/types/Navigator';
import { ChannelLogger } from '#/runtime/logging/log';
import { useStableCallback } from '#/ui/useStableCallback';

const log = new ChannelLogger('Feed');

/** Stable setters for a feed's screen props. They drop a write that arrives after the screen was popped. */
export function useFeedScreenProps<Params extends FeedParams>(
  navigator: Pick<Navigator<Params>, 'setScreenProps'>,
) {
  const setScreenProps = useStableCallback((props: Partial<Params> | FeedParams) => {
    try {
      navigator.setScreenProps(props as Partial<Params>);
    } catch (error) {
      log.info('Dropped a write to a popped screen', error);
    }
  });
  return useMemo(
    () => ({
      setScreenProps,
      setCommentsOpen: (commentsOpen: boolean) => setScreenProps({ commentsOpen }),
      setShareOpen: (shareOpen: boolean) => setScreenProps({ shareOpen }),
    }),
    [setScreenProps],
  );
}
