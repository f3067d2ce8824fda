import { useContext, useEffect, useState } from 'react';
import { PanResponder, StyleSheet, View } from 'react-native';
import { AuthContext } from '#/app/contexts/AuthContext';
import { LoggedInContext } from '#/app/contexts/LoggedInContext';
import { NetworkStateContext } from '#/app/contexts/NetworkStateContext';
import { OFFLINE_USER_ID } from '#/core/constants/accountConstants';
import { inertProps } from '#/ui/accessibilityProps';
import { AnimatedToast } from '#/ui/appKit/AnimatedToast';
import { Colors } from '#/ui/appKit/Colors';
import { OutlineButton } from '#/ui/appKit/OutlineButton';
import { Text } from '#/ui/appKit/Text';
import { TAP_SLOP } from '#/ui/appKit/tapSlop';

const HEIGHT = 100;

function Toast() {
  const { networkState, goOnline } = useContext(NetworkStateContext);
  const { updateUser } = useContext(AuthContext);
  const { id } = useContext(LoggedInContext);
  const isOffline = networkState === 'OFFLINE' && id !== OFFLINE_USER_ID;
  const [showToast, setShowToast] = useState(isOffline);
  // biome-ignore lint/correctness/useExhaustiveDependencies: a network change shows a dismissed toast again
  useEffect(() => setShowToast(isOffline), [isOffline, networkState]);

  const [{ panHandlers }] = useState(() =>
    PanResponder.create({
      onMoveShouldSetPanResponder: (_, { dy }) => dy < -TAP_SLOP,
      onPanResponderGrant: () => setShowToast(false),
    }),
  );
  return (
    <AnimatedToast expanded={showToast} height={HEIGHT}>
      <View
        {...panHandlers}
        aria-hidden={!showToast}
        {...inertProps(!showToast)}
        accessibilityLiveRegion="polite"
        style={styles.toast}
      >
        <Text bold size={16} lineHeight={20} color={Colors.White}>
          No Internet connection
        </Text>
        <OutlineButton
          testID="offline_retry"
          onPress={() => goOnline(updateUser)}
          color={Colors.White}
          fontSize={13}
          lineHeight={18}
          paddingHorizontal={16}
          paddingVertical={7}
        >
          RETRY
        </OutlineButton>
      </View>
    </AnimatedToast>
  );
}

/** Shows a toast on any screen while the connection is lost. */
export const OfflineStatusToast = ({ enableOfflineMode }: { enableOfflineMode: boolean }) =>
  enableOfflineMode ? <Toast /> : null;

const styles = StyleSheet.create({
  toast: {
    height: HEIGHT,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
    paddingHorizontal: 20,
    paddingTop: 36,
    backgroundColor: Colors.Pink,
  },
});
