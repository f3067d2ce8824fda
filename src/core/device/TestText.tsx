import type { ReactNode } from 'react';
import { StyleSheet, Text, View } from 'react-native';

/** Exposes a hidden value to automated tests. */
export function TestText({ testID, children }: { testID: string; children?: ReactNode }) {
  return (
    <View style={styles.hidden} aria-hidden>
      <Text testID={testID}>{children ?? ''}</Text>
    </View>
  );
}

const styles = StyleSheet.create({ hidden: { position: 'absolute', opacity: 0, pointerEvents: 'none' } });
