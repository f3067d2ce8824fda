import type { ReactNode } from 'react';
import { StyleSheet, Text, View } from 'react-native';

/** Shows automated tests a value that a user does not see. */
export function TestText({ testID, children }: { testID: string; children?: ReactNode }) {
  return (
    <View style={styles.hidden} aria-hidden>
      <Text testID={testID}>{children ?? ''}</Text>
    </View>
  );
}

const styles = StyleSheet.create({ hidden: { position: 'absolute', opacity: 0, pointerEvents: 'none' } });
