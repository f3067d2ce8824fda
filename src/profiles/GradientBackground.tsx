import { Animated, StyleSheet, type ViewStyle } from 'react-native';
import { BrandBackground } from '#/ui/appKit/BrandBackground';

const LEFT = { x: 0, y: 0 };
const RIGHT = { x: 1, y: 0 };

interface Props {
  testID?: string;
  style?: Animated.WithAnimatedValue<ViewStyle>;
}

/** The brand gradient from left to right, behind the rest of a screen. */
export function GradientBackground({ testID = 'linear-gradient-bg', style }: Props) {
  return (
    <Animated.View testID={testID} style={[StyleSheet.absoluteFill, style]}>
      <BrandBackground start={LEFT} end={RIGHT} />
    </Animated.View>
  );
}
