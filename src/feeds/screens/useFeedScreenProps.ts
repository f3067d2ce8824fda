import { useMemo } from 'react';
import type { FeedParams } from '#/app/navigation/mainScreens';
import { useScreenProps } from '#/app/navigation/useScreenProps';
import type { Navigator } from '#/core/types/Navigator';

/** Stable setters for a feed's screen props. */
export function useFeedScreenProps<Params extends FeedParams>(
  navigator: Pick<Navigator<Params>, 'setScreenProps'>,
) {
  const setScreenProps = useScreenProps<Params>(navigator) as (props: Partial<Params> | FeedParams) => void;
  return useMemo(
    () => ({
      setScreenProps,
      setCommentsOpen: (commentsOpen: boolean) => setScreenProps({ commentsOpen }),
      setShareOpen: (shareOpen: boolean) => setScreenProps({ shareOpen }),
    }),
    [setScreenProps],
  );
}
