import { useContext, useMemo } from 'react';
import { PlenoroNavigatorContext } from '#/app/actions/PlenoroNavigatorContext';
import { VeskContext } from '#/app/legacy/VeskContext';
import { settings } from '#/core/config/settings';
import { ANALYTICS_EVENTS } from '#/core/constants/ANALYTICS_EVENTS';
import { FlagsContext } from '#/core/flags/FlagsContext';
import type { Navigator } from '#/core/types/Navigator';
import { device } from '#/platform/device';
import { links } from '#/platform/links';
import { ChannelLogger } from '#/runtime/logging/log';
import { Animations } from '#/ui/appKit/Animations';
import { slideTransitions } from '../state/slideTransitions';

const log = new ChannelLogger('Feed');

function inviteByTextMessage(): void {
  const start = device.os === 'ios' ? 'sms:&body=' : 'sms:?addresses=null&body=';
  links
    .open(`${start}Hi, come join me on Plenoro. Sign-up at ${settings.website}/signup`)
    .catch((error) => log.warn('Failed to open the messaging app', error));
}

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
