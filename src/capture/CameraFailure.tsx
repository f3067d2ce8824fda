import { StyleSheet, View } from 'react-native';
import { Colors } from '#/ui/appKit/Colors';
import { Text } from '#/ui/appKit/Text';
import { Touchable } from '#/ui/appKit/Touchable';
import { GradientButtonContainer } from './GradientButtonContainer';
import { PINK_GRADIENT_COLORS } from './gradientColors';

interface Props {
  /** A message for the user. */
  reason: string;
  onRetry: () => void;
}

/** Shown instead of the camera image. */
export function CameraFailure({ reason, onRetry }: Props) {
  return (
    <View testID="camera_failure" style={styles.screen}>
      <Text bold size={26} lineHeight={32} color={Colors.White} textAlign="center">
        The camera is off
      </Text>
      <Text size={17} lineHeight={24} color={Colors.White} textAlign="center" style={styles.reason}>
        {reason}
      </Text>
      <Touchable testID="retry_button" onPress={onRetry}>
        <GradientButtonContainer text="TRY AGAIN" colors={PINK_GRADIENT_COLORS} />
      </Touchable>
    </View>
  );
}

const styles = StyleSheet.create({
  screen: {
    ...StyleSheet.absoluteFill,
    paddingHorizontal: 40,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: Colors.Black,
  },
  reason: { marginTop: 12, marginBottom: 32, opacity: 0.85 },
});
