import { useContext, useMemo, useState } from 'react';
import { PlenoroNavigatorContext } from '#/app/actions/PlenoroNavigatorContext';
import { withNavigationActions } from '#/app/actions/withNavigationActions';
import { LoggedInContext } from '#/app/contexts/LoggedInContext';
import { OFFLINE_USER_ID } from '#/core/constants/accountConstants';
import { FlagsContext } from '#/core/flags/FlagsContext';
import type { PropsOfScreen } from '#/core/types/Navigator';
import { createEmptyUserProfileInfo } from '#/data/users/createEmptyUserProfileInfo';
import { useFreshUser, useUsers } from '#/data/users/userContainers';
import { useToggleFollow } from '#/feeds/search/useToggleFollow';
import { AnimatedToast } from '#/ui/appKit/AnimatedToast';
import { ToastTimer } from '#/ui/ToastTimer';
import { NotificationPromptController } from '#/upload/progress/NotificationPromptController';
import { FTUENotificationModal } from '#/upload/prompts/FTUENotificationModal';
import { MultiTabProfileController } from './MultiTabProfileController';
import { MultiTabProfilePresentational } from './MultiTabProfilePresentational';
import { ProfileFrame } from './ProfileFrame';
import type { Profile } from './ProfileHeader';
import { ProfileList } from './ProfileList';
import { ProfilePresentational } from './ProfilePresentational';
import { useIsOffline } from './spaceSources';
import { useFTUEModal } from './useFTUEModal';
import { type ProfileActions, useProfileActions } from './useProfileActions';

/** Loads the user that a profile shows. */
function useProfile(requestedID: string): Profile {
  const myUser = useContext(LoggedInContext);
  const { useMultiTabProfile: hasTabs, verboseLogs } = useContext(FlagsContext).settings;
  const userID = String(requestedID === OFFLINE_USER_ID ? myUser.id : requestedID);
  const isMe = userID === String(myUser.id);
  const { users, loading, error, refetch } = useUsers({ ids: [userID], skip: isMe && hasTabs });
  const [wasCached] = useState(!loading);
  const isOffline = useIsOffline();
  useFreshUser({ id: userID, skip: !wasCached || isOffline });
  const toggleSubscribe = useToggleFollow('profile');
  const fetched = users[0] ?? (isMe ? myUser : undefined);
  const notFound = !fetched && !loading && !error;

  return useMemo(
    () => ({
      userID,
      user: notFound ? createEmptyUserProfileInfo(userID) : fetched,
      isMe,
      notFound,
      isLoggedInOffline: userID === OFFLINE_USER_ID,
      error: error && !loading ? (verboseLogs ? String(error) : 'Something went wrong') : undefined,
      retry: refetch,
      toggleSubscribe,
    }),
    [userID, fetched, isMe, notFound, error, loading, verboseLogs, refetch, toggleSubscribe],
  );
}

function UserNotFoundProfile({ profile, actions }: { profile: Profile; actions: ProfileActions }) {
  const { goBack } = useContext(PlenoroNavigatorContext);
  return (
    <ProfileFrame hasBackground goBack={() => goBack()}>
      <ProfileList profile={profile} actions={actions} />
      <ToastTimer delay={3000} timeout={3000}>
        {({ isInTimeout }) => <AnimatedToast expanded={isInTimeout} message="User not found" />}
      </ToastTimer>
    </ProfileFrame>
  );
}

function ProfileScreen({
  navigator,
  userID,
  skipUpdate = false,
  tab = 'PUBLIC',
  ...offsets
}: PropsOfScreen<'PROFILE'>) {
  const flags = useContext(FlagsContext).settings;
  const profile = useProfile(userID);
  const actions = useProfileActions(profile.userID);
  const showFTUEModal = useFTUEModal(navigator.getHistory(), profile.isMe && flags.enableFTUENotifPrompt);

  if (profile.notFound) return <UserNotFoundProfile profile={profile} actions={actions} />;
  return (
    <>
      <ProfileFrame hasBackground={Boolean(profile.user)} goBack={actions.goBack}>
        {flags.useMultiTabProfile ? (
          <MultiTabProfileController
            userID={profile.userID}
            tab={profile.isMe ? tab : 'PUBLIC'}
            onChangeTab={(next) => navigator.setScreenProps({ tab: next })}
            offsets={offsets}
            setOffsets={navigator.setScreenProps}
            skipUpdate={skipUpdate}
            useAppWhileUploading={flags.useAppWhileUploading}
          >
            {(data) => <MultiTabProfilePresentational {...data} profile={profile} actions={actions} />}
          </MultiTabProfileController>
        ) : (
          <ProfilePresentational profile={profile} actions={actions} skipUpdate={skipUpdate} />
        )}
      </ProfileFrame>
      {showFTUEModal && (
        <NotificationPromptController defaultOpen>
          {({ isModalOpen, toggleIsOpen, callPermissionedMethod }) =>
            isModalOpen && (
              <FTUENotificationModal hide={toggleIsOpen} enableNotifications={callPermissionedMethod} />
            )
          }
        </NotificationPromptController>
      )}
    </>
  );
}

/** A user's details and spaces, as one list or in tabs. */
export const ProfileScreenComponent = withNavigationActions(ProfileScreen);
