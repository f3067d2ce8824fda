import { useLayoutEffect, useState } from 'react';
import { StyleSheet, useWindowDimensions, View } from 'react-native';
import {
  initialWindowMetrics,
  SafeAreaProvider,
  useSafeAreaFrame,
  useSafeAreaInsets,
} from 'react-native-safe-area-context';
import { fieldEvents } from '../keyboard';
import { navigationBarHeight, setWindowMetrics } from '.';
import type { AppWindowProps } from './types';

/** Renders the app once its window is measured, above Android's navigation bar. */
export function AppWindow(props: AppWindowProps) {
  return (
    <SafeAreaProvider initialMetrics={initialWindowMetrics}>
      <MeasuredWindow {...props} />
    </SafeAreaProvider>
  );
}

function MeasuredWindow({ testID, children }: AppWindowProps) {
  const insets = useSafeAreaInsets();
  const frame = useSafeAreaFrame();
  const { fontScale } = useWindowDimensions();
  const [isMeasured, setMeasured] = useState(false);
  // biome-ignore lint/correctness/useExhaustiveDependencies: a new font size changes the layout too
  useLayoutEffect(() => {
    setWindowMetrics({ insets, frame });
    setMeasured(true);
  }, [insets, frame, fontScale]);
  if (!isMeasured) return null;
  return (
    <View
      {...fieldEvents}
      testID={testID}
      style={[styles.window, { marginBottom: navigationBarHeight(insets) }]}
    >
      {children}
    </View>
  );
}

const styles = StyleSheet.create({
  // Clipped, or closed drawers would show through the translucent bar.
  window: { flex: 1, overflow: 'hidden' },
});
