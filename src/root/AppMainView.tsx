import { useContext, useEffect } from 'react';
import { StyleSheet, View } from 'react-native';
import { AuthUserFetchContainer } from '#/accounts/session/AuthUserFetchContainer';
import { AuthContext } from '#/app/contexts/AuthContext';
import { TokenManager } from '#/app/contexts/TokenManager';
import { VeskContext } from '#/app/services/VeskContext';
import { useARSession } from '#/capture/ARSessionContext';
import { FlagsContext } from '#/core/flags/FlagsContext';
import { useGraphQLClient } from '#/data/client/GraphQLClientContext';
import { NimbrelRuntimeContext } from '#/host/harness/NimbrelRuntimeContext';
import { Colors } from '#/ui/appKit/Colors';
import { Delayed } from '#/ui/screens/Delayed';
import { LoadingScreen } from '#/ui/screens/LoadingScreen';
import { AuthNavigator, RootNavigator } from './RootNavigator';

interface Props {
  debug: boolean;
  isReady: boolean;
}

export function AppMainView({ isReady }: Props) {
  const { settings } = useContext(FlagsContext);
  const arSession = useARSession();
  useEffect(() => {
    // Without a stored session, the sign-in screens come first.
    TokenManager.provider().then((provider) => provider || AuthNavigator.preload());
  }, []);
  return (
    <View style={styles.screen}>
      {isReady && arSession ? (
        <AuthUserFetchContainer enableOfflineMode={settings.enableOfflineMode}>
          <Content />
        </AuthUserFetchContainer>
      ) : (
        <Delayed>
          <LoadingScreen />
        </Delayed>
      )}
    </View>
  );
}

function Content() {
  const { settings } = useContext(FlagsContext);
  const { analytics, halcyra } = useContext(VeskContext);
  const { isInSignUpFlow, isLoggedIn, isDeleted, userMissingInfo } = useContext(AuthContext);
  return (
    <NimbrelRuntimeContext
      arSession={useARSession()}
      graphQLClient={useGraphQLClient()}
      halcyra={halcyra}
      analytics={analytics}
    >
      <RootNavigator
        isAdvancedMode={settings.advancedMode}
        isInSignUpFlow={isInSignUpFlow}
        isLoggedIn={isLoggedIn}
        isDeleted={isDeleted}
        userMissingInfo={userMissingInfo}
        settings={settings}
      />
    </NimbrelRuntimeContext>
  );
}

const styles = StyleSheet.create({ screen: { flex: 1, backgroundColor: Colors.BlackTrue } });
