import { type ReactNode, useContext } from 'react';
import { StyleSheet, View } from 'react-native';
import { AnalyticsTracker } from '#/app/services/AnalyticsTracker';
import { StatusBarStyler } from '#/core/device/StatusBarStyler';
import { Colors } from '#/ui/appKit/Colors';
import { DimensionsContext } from '#/ui/appKit/DimensionsContext';
import { FullLogo } from '#/ui/screens/Logo';
import { BackgroundVideo } from './BackgroundVideo';

interface Props {
  testID: string;
  /** Selects the background video. */
  index?: number;
  children: ReactNode;
}

/** The layout of the signed-out screens: a video of a place, with the actions at the bottom. */
export function SignedOutLayout({ testID, index, children }: Props) {
  const { safeAreaTopInset, safeAreaBottomInset } = useContext(DimensionsContext);
  return (
    <View testID={testID} style={styles.screen}>
      <AnalyticsTracker screenName={testID} trace="true" />
      <StatusBarStyler statusBarStyle="light-content" />
      <BackgroundVideo index={index} />
      <View style={{ marginTop: safeAreaTopInset + 24 }}>
        <FullLogo size={32} />
      </View>
      <View style={[styles.footer, { marginBottom: safeAreaBottomInset + 28 }]}>{children}</View>
    </View>
  );
}

const styles = StyleSheet.create({
  screen: { flex: 1, paddingHorizontal: 24, backgroundColor: Colors.Black },
  footer: { marginTop: 'auto', gap: 14 },
});
