/*
 * Dims the app and shows a spinner; both wait inside `Delayed`, while the tracker beside it mounts
 * at once.
 */
import { ActivityIndicator, StyleSheet, View } from 'react-native';
import { Delayed } from '#/ui/screens/Delayed';
import { AnalyticsTracker } from '../services/AnalyticsTracker';

/** Covers the app while a notification's target loads. */
export function LoadingOverlay() {
  return (
    <View style={styles.layer}>
      <AnalyticsTracker screenName="loading_overlay" trace="true" />
      <Delayed>
        <View style={styles.backdrop} />
        <ActivityIndicator size="large" color="#9CA2FF" accessibilityLabel="Loading" />
      </Delayed>
    </View>
  );
}

/**
 * Both layers are positioned absolutely, so they cover the app without moving it, and the spinner
 * follows the backdrop to be drawn above it.
 */
const styles = StyleSheet.create({
  layer: { ...StyleSheet.absoluteFill, alignItems: 'center', justifyContent: 'center' },
  backdrop: { ...StyleSheet.absoluteFill, backgroundColor: 'black', opacity: 0.5 },
});
