import { useContext, useMemo } from 'react';
import { PlenoroNavigatorContext } from '#/app/actions/PlenoroNavigatorContext';
import { inviteByTextMessage } from '#/app/links/inviteByTextMessage';
import { slideTransitions } from '#/app/navigation/slideTransitions';
import { VeskContext } from '#/app/services/VeskContext';
import { ANALYTICS_EVENTS } from '#/core/constants/ANALYTICS_EVENTS';
import { FlagsContext } from '#/core/flags/FlagsContext';
import type { Navigator } from '#/core/types/Navigator';
import { Animations } from '#/ui/appKit/Animations';

/** What the buttons of the main feed open. */
export function useFeedNavigationActions({ pushScreen }: Pick<Navigator, 'pushScreen'>) {
  const go = useContext(PlenoroNavigatorContext);
  const { analytics } = useContext(VeskContext);
  const flags = useContext(FlagsContext).settings;

  return useMemo(() => {
    const { left, right } = slideTransitions(flags.enableAnimatedScreens);
    const openInvitations = (location: string) => {
      analytics.logEvent(ANALYTICS_EVENTS.ENTER_INVITE_SCREEN, { location });
      pushScreen({ name: 'REFERRAL_INVITATIONS' }, right);
    };
    return {
      goToURLScreen: go.goToURLScreen,
      onTapUserAvatar: () =>
        go.goToProfile(false, flags.enableAnimatedScreens ? Animations.Configs.ProfileTransition : left),
      onTapCappingButton: go.goToSpaceLog,
      onTapNotifications: () => go.goToNotifications(right),
      onTapSearch() {
        const searchType = flags.disableSearchShortEntries ? 'USER' : 'LOCATION';
        pushScreen({ name: 'SEARCH', searchText: '', searchType }, right);
        analytics.logEvent('enter_search_screen');
      },
      onTapInviteFriends: (location: string) =>
        flags.enableReferralInvitations ? openInvitations(location) : inviteByTextMessage(),
      onTapFollowingFeedInviteFriends: openInvitations,
    };
  }, [go, analytics, flags, pushScreen]);
}

export type FeedNavigationActions = ReturnType<typeof useFeedNavigationActions>;
