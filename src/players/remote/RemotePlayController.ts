import type { ApolloClient } from '@apollo/client';
import { useEffect, useRef, useState } from 'react';
import type { Analytics } from '#/core/types/Analytics';
import { SpaceMinByID } from '#/data/documents/spaces';
import { useSpaceExplore } from '#/data/spaces/SpaceExploreContainer';
import { ChannelLogger } from '#/runtime/logging/log';
import { SurveyExpand } from '../survey/surveyTypes';

const log = new ChannelLogger('RemotePlay');

const EXTRA_EXPLORE_WAIT_S = 3;

interface Options {
  client: ApolloClient;
  analytics: Analytics;
  userID: string;
  spaceID: string;
}

/** The overlay state of remote play. Also increments the explore count. */
export function useRemotePlayController({ client, analytics, userID, spaceID }: Options) {
  const [showInfo, setInfoCb] = useState(false);
  const [surveyExpandedState, setSurveyStateCb] = useState<SurveyExpand>(SurveyExpand.closed);
  const [republishState, setRepublishState] = useState<'off' | 'able'>('off');
  // An employee edits another user's space without being able to republish it.
  const [hasChanges, setHasChanges] = useState(false);
  const isRefreshingNoteCount = useRef(false);
  const { exploreSpace } = useSpaceExplore({ extraWaitTime: EXTRA_EXPLORE_WAIT_S });

  // biome-ignore lint/correctness/useExhaustiveDependencies: one explore per mount
  useEffect(() => {
    exploreSpace.start(spaceID).catch((error) => log.warn('Failed to increment the explore count', error));
    analytics.logEvent('start_explore_count', { id: spaceID });
    return exploreSpace.cancel;
  }, []);

  return {
    showInfo,
    surveyExpandedState,
    republishState,
    hasChanges,
    setInfoCb,
    setSurveyStateCb,

    makeRepublishableCb(creatorID: string | undefined) {
      setHasChanges(true);
      if (creatorID === userID) setRepublishState('able');
    },

    toggleInfoCb() {
      analytics.logEvent(showInfo ? 'collapse_info' : 'show_info');
      setInfoCb(!showInfo);
    },

    /** The page has its own cache, so refetch the space to update the note count in the app's cache. */
    async updateSpatialNoteTotalCountCache() {
      if (isRefreshingNoteCount.current) return;
      isRefreshingNoteCount.current = true;
      await client
        .query({ query: SpaceMinByID, variables: { id: spaceID }, fetchPolicy: 'network-only' })
        .catch((error) => log.debug('Could not refresh the note count', error));
      isRefreshingNoteCount.current = false;
    },
  };
}
