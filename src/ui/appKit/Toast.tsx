import { StyleSheet, View } from 'react-native';
import { Colors } from './Colors';
import { Text } from './Text';

export const TOAST_HEIGHT = 74;

/** A bar with a message. */
export function Toast({ message }: { message?: string }) {
  return (
    <View accessibilityLiveRegion="polite" style={styles.bar}>
      <Text size={16} lineHeight={20} color={Colors.White} numberOfLines={2} textAlign="center">
        {message}
      </Text>
    </View>
  );
}

const styles = StyleSheet.create({
  bar: {
    height: TOAST_HEIGHT,
    paddingHorizontal: 24,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: Colors.Pink,
  },
});
