import { type ReactNode, useContext } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { AnalyticsTracker } from '#/app/services/AnalyticsTracker';
import { StatusBarStyler } from '#/core/device/StatusBarStyler';
import { LinearGradient } from '#/platform/gradient';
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

/** Keeps the text legible over a bright video. */
const SHADE = ['rgba(9,16,43,0)', 'rgba(9,16,43,0.55)', 'rgba(9,16,43,0.8)'] as const;
const SHADE_LOCATIONS = [0, 0.3, 1] as const;

/** The layout of the signed-out screens: a video of a place, with the actions at the bottom. */
export function SignedOutLayout({ testID, index, children }: Props) {
  const { safeAreaTopInset, safeAreaBottomInset } = useContext(DimensionsContext);
  return (
    <View testID={testID} style={styles.screen}>
      <AnalyticsTracker screenName={testID} trace="true" />
      <StatusBarStyler statusBarStyle="light-content" />
      <BackgroundVideo index={index} />
      <ScrollView contentContainerStyle={styles.content} alwaysBounceVertical={false}>
        <View style={[styles.logo, { marginTop: safeAreaTopInset + 24 }]}>
          <FullLogo size={32} />
        </View>
        <View style={[styles.footer, { paddingBottom: safeAreaBottomInset + 28 }]}>
          <LinearGradient colors={SHADE} locations={SHADE_LOCATIONS} style={styles.shade} />
          {children}
        </View>
      </ScrollView>
    </View>
  );
}

const styles = StyleSheet.create({
  screen: { flex: 1, backgroundColor: Colors.Black },
  content: { flexGrow: 1 },
  // Above the shade, which reaches up to it in a low window.
  logo: { zIndex: 1, paddingHorizontal: 24 },
  footer: { marginTop: 'auto', paddingHorizontal: 24, gap: 14 },
  shade: { position: 'absolute', inset: 0, top: -72, pointerEvents: 'none' },
});
