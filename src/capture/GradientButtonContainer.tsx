import { ActivityIndicator, type StyleProp, StyleSheet, type TextStyle, type ViewStyle } from 'react-native';
import { LinearGradient } from '#/platform/gradient';
import { Colors } from '#/ui/appKit/Colors';
import { Text } from '#/ui/appKit/Text';

interface Props {
  text: string;
  colors: readonly [string, string];
  /** Shows a spinner instead of the text. */
  isLoading?: boolean;
  containerStyle?: StyleProp<ViewStyle>;
  textStyle?: StyleProp<TextStyle>;
  /** The style of the spinner. */
  pauseStyle?: StyleProp<ViewStyle>;
}

const LEFT = { x: 0, y: 0.5 };
const RIGHT = { x: 1, y: 0.5 };

/** The visual part of a button over the camera feed. Wrap it in a touchable. */
export function GradientButtonContainer({
  text,
  colors,
  isLoading,
  containerStyle,
  textStyle,
  pauseStyle,
}: Props) {
  return (
    <LinearGradient colors={colors} start={LEFT} end={RIGHT} style={[styles.pill, containerStyle]}>
      {isLoading ? (
        <ActivityIndicator aria-label="Loading" color={Colors.White} style={pauseStyle} />
      ) : (
        <Text bold size={16} letterSpacing={1} color={Colors.White} style={textStyle}>
          {text}
        </Text>
      )}
    </LinearGradient>
  );
}

const styles = StyleSheet.create({
  pill: {
    minHeight: 48,
    paddingHorizontal: 28,
    borderRadius: 24,
    alignItems: 'center',
    justifyContent: 'center',
  },
});
