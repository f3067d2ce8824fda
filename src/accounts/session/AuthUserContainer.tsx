import { type ReactNode, useContext, useEffect } from 'react';
import { ActivityIndicator, StyleSheet, View } from 'react-native';
import { AuthContext } from '#/app/contexts/AuthContext';
import { LoggedInContext, type LoggedInUser } from '#/app/contexts/LoggedInContext';
import { OFFLINE_USER_ID } from '#/core/constants/accountConstants';
import type { Analytics } from '#/core/types/Analytics';
import { createEmptyUserProfileInfo } from '#/data/users/createEmptyUserProfileInfo';
import { MeContainer } from '#/data/users/userContainers';
import { Colors } from '#/ui/appKit/Colors';

type UserAnalytics = Pick<Analytics, 'setUserProperty'>;

interface Props {
  analytics: UserAnalytics;
  children?: ReactNode;
}

const PROPERTIES = ['username', 'firstName', 'lastName'] as const;
const OFFLINE_USER = createEmptyUserProfileInfo(OFFLINE_USER_ID);

function UserProperties({ user, analytics }: { user: LoggedInUser; analytics: UserAnalytics }) {
  const { username, firstName, lastName } = user;
  useEffect(() => {
    const values = { username, firstName, lastName };
    for (const name of PROPERTIES) analytics.setUserProperty(name, values[name] ?? '');
  }, [analytics, username, firstName, lastName]);
  return null;
}

/** Provides the signed-in user, or the offline user if the fetch failed. */
export function AuthUserContainer({ analytics, children }: Props) {
  const { fetchUserError } = useContext(AuthContext);
  if (fetchUserError) return <LoggedInContext value={OFFLINE_USER}>{children}</LoggedInContext>;
  return (
    <MeContainer>
      {({ user }) =>
        user ? (
          <LoggedInContext value={user}>
            <UserProperties user={user} analytics={analytics} />
            {children}
          </LoggedInContext>
        ) : (
          <View style={styles.loading}>
            <ActivityIndicator accessibilityLabel="Loading" color={Colors.BlueLight} />
          </View>
        )
      }
    </MeContainer>
  );
}

const styles = StyleSheet.create({
  loading: { flex: 1, alignItems: 'center', justifyContent: 'center', backgroundColor: Colors.BlackTrue },
});
