import { useContext, useState } from 'react';
import { PlenoroNavigatorContext } from '#/app/actions/PlenoroNavigatorContext';
import { withNavigationActions } from '#/app/actions/withNavigationActions';
import { LoggedInContext } from '#/app/contexts/LoggedInContext';
import { slideTransitions } from '#/app/navigation/slideTransitions';
import { FlagsContext } from '#/core/flags/FlagsContext';
import type { PropsOfScreen } from '#/core/types/Navigator';
import { useFollowList } from '#/data/lists/FollowersOrFollowingPaginatedQueryContainer';
import type { User, UserProfileInfo } from '#/data/types';
import { useUsers } from '#/data/users/userContainers';
import { useToggleFollow } from '#/feeds/search/useToggleFollow';
import { Animations } from '#/ui/appKit/Animations';
import { useStableCallback } from '#/ui/useStableCallback';
import { FollowerPlaceholder, FollowerScreenPresentational } from './FollowerScreenPresentational';

type Props = PropsOfScreen<'FOLLOWER_SCREEN'>;

const PAGE = { first: 20 };

function FollowLists({
  navigator,
  onFollowers,
  user,
  goBack,
}: Props & { user: UserProfileInfo; goBack(): void }) {
  const { goToUserProfile } = useContext(PlenoroNavigatorContext);
  const { enableAnimatedScreens } = useContext(FlagsContext).settings;
  const myUserID = useContext(LoggedInContext).id;
  const [onFollowersTab, setOnFollowersTab] = useState(onFollowers ?? true);
  const list = useFollowList({
    type: onFollowersTab ? 'followers' : 'following',
    id: user.id,
    variables: PAGE,
  });
  const toggleSubscribe = useToggleFollow('follower');
  const openProfile = useStableCallback(({ id }: User) =>
    goToUserProfile(id, slideTransitions(enableAnimatedScreens).left),
  );

  if (list.error && !list.users.length) {
    return <FollowerPlaceholder loading={false} error={list.error} retry={list.refetch} goBack={goBack} />;
  }
  return (
    <FollowerScreenPresentational
      {...list}
      myUserID={myUserID}
      totalFollowers={user.followers.totalCount}
      totalFollowing={user.following.totalCount}
      onFollowersTab={onFollowersTab}
      onChangeTab={(next) => {
        setOnFollowersTab(next);
        // The screen unmounts while a listed user's profile covers it.
        navigator.setScreenProps({ onFollowers: next });
      }}
      goBack={goBack}
      goToUserProfile={openProfile}
      toggleSubscribe={toggleSubscribe}
    />
  );
}

function FollowerScreen(props: Props) {
  const go = useContext(PlenoroNavigatorContext);
  const { enableAnimatedScreens } = useContext(FlagsContext).settings;
  const id = props.user?.id;
  const { users, loading, error, refetch } = useUsers({ ids: id ? [id] : [], skip: !id });
  const goBack = () =>
    go.goBack(enableAnimatedScreens ? Animations.Configs.CardSlideUpTransition : undefined);

  const [user] = users;
  if (user) return <FollowLists {...props} user={user} goBack={goBack} />;
  return <FollowerPlaceholder loading={loading} error={error} retry={refetch} goBack={goBack} />;
}

/** Lists who follows a user and whom the user follows. */
export const FollowerScreenComponent = withNavigationActions(FollowerScreen);
