import { memo, type ReactNode, useContext } from 'react';
import { ActivityIndicator, StyleSheet, View } from 'react-native';
import type { User, UserProfileInfo } from '#/data/types';
import { Colors } from '#/ui/appKit/Colors';
import { DimensionsContext } from '#/ui/appKit/DimensionsContext';
import { SafeAreaView } from '#/ui/appKit/SafeAreaView';
import { Text } from '#/ui/appKit/Text';
import { ErrorRow } from '#/ui/listRows';
import { FollowersFollowingRow } from './FollowersFollowingRow';
import { UserProfileSection } from './UserProfileSection';
import type { ProfileActions } from './useProfileActions';

/** The user that a profile shows. */
export interface Profile {
  userID: string;
  /** Absent while loading and after a failure; an empty record if `notFound`. */
  user: UserProfileInfo | undefined;
  isMe: boolean;
  notFound: boolean;
  isLoggedInOffline: boolean;
  /** The message for a failed user request. */
  error: string | undefined;
  retry(): void;
  toggleSubscribe(user: User): void;
}

export interface ProfileViewProps {
  profile: Profile;
  actions: ProfileActions;
}

const TOP_INSET = { top: 'always' } as const;

/** The top of both layouts. Its children are the sections that only the signed-in user has. */
export const ProfileHeader = memo(function ProfileHeader({
  profile,
  actions,
  onRetry,
  children,
}: ProfileViewProps & { onRetry(): void; children?: ReactNode }) {
  const { height } = useContext(DimensionsContext);
  const { user, error, isLoggedInOffline, notFound } = profile;

  if (!user && error) {
    return (
      <SafeAreaView forceInset={TOP_INSET} style={styles.error}>
        <Text
          size={14}
          lineHeight={20}
          color={Colors.Red}
          textAlign="center"
          testID="list-header-component-error"
        >
          {error}
        </Text>
        <ErrorRow testID="user_error" text="" onRetry={onRetry} />
      </SafeAreaView>
    );
  }
  if (!user) {
    return (
      <View testID="user_fetch_loading" style={[styles.loading, { height }]}>
        <ActivityIndicator aria-label="Loading" size="large" color={Colors.Purple} />
      </View>
    );
  }
  return (
    <SafeAreaView forceInset={TOP_INSET}>
      <View>
        <UserProfileSection user={user} profile={profile} actions={actions} />
        {!isLoggedInOffline && !notFound && (
          <FollowersFollowingRow user={user} goToFollowerScreen={actions.goToFollowerScreen} />
        )}
      </View>
      {children && (
        <View style={styles.own}>
          {isLoggedInOffline && (
            <Text size={14} lineHeight={20} color={Colors.Grey} textAlign="center" style={styles.offline}>
              Offline captures are saved locally to device. When online, you can upload to the cloud for
              processing.
            </Text>
          )}
          {children}
        </View>
      )}
    </SafeAreaView>
  );
});

const styles = StyleSheet.create({
  error: { paddingTop: 64, paddingHorizontal: 24, backgroundColor: Colors.White },
  loading: { alignItems: 'center', justifyContent: 'center', pointerEvents: 'none' },
  own: { marginTop: -1, backgroundColor: Colors.White },
  offline: { paddingHorizontal: 24, paddingBottom: 24 },
});
