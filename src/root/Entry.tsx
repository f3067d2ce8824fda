import { useEffect } from 'react';
import { StyleSheet, View } from 'react-native';
import { screen } from '#/platform/screen';
import { splash } from '#/platform/splash';
import { ErrorBoundary } from '#/ui/screens/ErrorBoundary';
import { AppContainer } from './AppContainer';

export function Entry() {
  useEffect(() => splash.hide(), []);
  return (
    <View
      testID="app_root"
      style={[styles.root, screen.navigationBarHeight > 0 && styles.aboveNavigationBar]}
    >
      <ErrorBoundary name="App">
        <AppContainer />
      </ErrorBoundary>
    </View>
  );
}

const styles = StyleSheet.create({
  root: { flex: 1 },
  // Clipped, or closed drawers would show through the translucent bar.
  aboveNavigationBar: { marginBottom: screen.navigationBarHeight, overflow: 'hidden' },
});
