import { StyleSheet, View } from 'react-native';
import { Colors } from '#/ui/appKit/Colors';
import { Text } from '#/ui/appKit/Text';

/** A status label over the camera image. */
export function StatusLabel({ text }: { text: string }) {
  return (
    <View role="status" style={styles.label}>
      <Text bold size={16} lineHeight={22} color={Colors.Black}>
        {text}
      </Text>
    </View>
  );
}

const styles = StyleSheet.create({
  label: {
    position: 'absolute',
    bottom: 96,
    alignSelf: 'center',
    paddingHorizontal: 20,
    paddingVertical: 12,
    borderRadius: 23,
    backgroundColor: '#ffffffcc',
    pointerEvents: 'none',
  },
});
