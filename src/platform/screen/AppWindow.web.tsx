import { StyleSheet, View } from 'react-native';
import type { AppWindowProps } from './types';

/** Renders the app into its page. */
export function AppWindow(props: AppWindowProps) {
  return <View {...props} style={styles.window} />;
}

const styles = StyleSheet.create({ window: { flex: 1 } });
