import { useContext } from 'react';
import { StyleSheet, View } from 'react-native';
import { describeFailure } from '#/core/describeFailure';
import { AnimatedToast } from '#/ui/appKit/AnimatedToast';
import { Colors } from '#/ui/appKit/Colors';
import { DimensionsContext } from '#/ui/appKit/DimensionsContext';
import { Text } from '#/ui/appKit/Text';
import { TOAST_HEIGHT } from '#/ui/appKit/Toast';
import { useAnnouncement } from '#/ui/useAnnouncement';
import { useHeldValue } from '#/ui/useHeldValue';

const HEADER_HEIGHT = 74;

/** Shows a message below the header for three seconds. It has room for more text than the kit's toast. */
export function HeaderToast({ message }: { message?: string | null }) {
  const { safeAreaTopInset } = useContext(DimensionsContext);
  const text = message ? describeFailure(message) : undefined;
  // The last message stays readable while the toast slides out.
  const shown = useHeldValue(text, !text);
  useAnnouncement(text);
  if (!shown) return null;
  return (
    <AnimatedToast
      expanded={!!message}
      collapseAfter={3000}
      topOffset={HEADER_HEIGHT + safeAreaTopInset}
      style={styles.toast}
    >
      <View role="alert" style={styles.bar}>
        <Text size={14} lineHeight={17} color={Colors.White} numberOfLines={4} textAlign="center">
          {shown}
        </Text>
      </View>
    </AnimatedToast>
  );
}

const styles = StyleSheet.create({
  toast: { top: 0, pointerEvents: 'none' },
  bar: {
    height: TOAST_HEIGHT,
    paddingHorizontal: 16,
    justifyContent: 'center',
    backgroundColor: Colors.Pink,
  },
});
