import { StyleSheet, View } from 'react-native';
import type { ScreenProps } from '#/core/types/Navigator';
import { screen } from '#/platform/screen';
import { AnimatedContainer } from '#/ui/appKit/AnimatedContainer';
import { Colors } from '#/ui/appKit/Colors';
import { Icon } from '#/ui/appKit/icons/Icon';
import { Touchable } from '#/ui/appKit/Touchable';
import { AnalyticsTracker } from '../services/AnalyticsTracker';
import { GenericWebView } from './GenericWebView';

export interface GenericWebViewScreenProps extends ScreenProps {
  url: string;
  testID: string;
  /** The name of the screen in analytics. */
  analyticsID: string;
}

/** A full-screen web page. */
export function GenericWebViewScreenComponent({
  url,
  testID,
  analyticsID,
  navigator,
}: GenericWebViewScreenProps) {
  return (
    <View style={styles.screen}>
      <AnalyticsTracker screenName={analyticsID} trace="true" />
      <AnimatedContainer
        property="translateY"
        expanded
        valueExpanded={0}
        valueCollapsed={screen.window().height}
      >
        <GenericWebView uri={url} testID={testID} />
      </AnimatedContainer>
      <Touchable
        label="Close"
        testID="close_button"
        onPress={() => navigator.popScreen()}
        style={styles.close}
      >
        <View style={styles.circle}>
          <Icon name="close" size={12} color={Colors.Black} />
        </View>
      </Touchable>
    </View>
  );
}

const styles = StyleSheet.create({
  screen: { flex: 1, backgroundColor: Colors.GreyLight },
  close: {
    position: 'absolute',
    top: 44,
    right: 16,
    width: 48,
    height: 48,
    alignItems: 'center',
    justifyContent: 'center',
  },
  // Keeps the icon visible over any page.
  circle: {
    width: 32,
    height: 32,
    borderRadius: 16,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: 'rgba(255, 255, 255, 0.85)',
  },
});
