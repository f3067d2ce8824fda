import { ActivityIndicator, StyleSheet, View } from 'react-native';
import { AnalyticsTracker } from '../legacy/AnalyticsTracker';
import { AfterAWhile } from '../screens/AfterAWhile';

function LoadingScreenPresentational() {
  return (
    <View style={styles.layer}>
      <AnalyticsTracker screenName="loading_overlay" trace="true" />
      <AfterAWhile>
        <View style={styles.dark} />
        <ActivityIndicator size="large" color="#9CA2FF" accessibilityLabel="Loading" />
      </AfterAWhile>
    </View>
  );
}

/** Covers the app while a notification is on its way to its screen. */
export const LoadingOverlay = () => <LoadingScreenPresentational />;

const styles = StyleSheet.create({
  layer: { ...StyleSheet.absoluteFill, alignItems: 'center', justifyContent: 'center' },
  dark: { ...StyleSheet.absoluteFill, backgroundColor: 'black', opacity: 0.5 },
});
