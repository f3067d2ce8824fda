import { type ReactNode, useContext, useMemo } from 'react';
import { Animated, type StyleProp, StyleSheet, type ViewStyle } from 'react-native';
import { screen } from '#/platform/screen';
import { ScreenContext } from './ScreenContext';

const { width: WIDTH, height: HEIGHT } = screen.window();

type Shift = [property: 'translateX' | 'translateY', outOfView: number];

const SHIFTS = new Map<string, Shift>([
  ['left', ['translateX', -WIDTH]],
  ['right', ['translateX', WIDTH]],
  ['top', ['translateY', -HEIGHT]],
  ['bottom', ['translateY', HEIGHT]],
]);
const LEFT: Shift = ['translateX', -WIDTH];

/** Returns the style of a screen at a transition progress from 0 to 1. */
export function getAnimatedStyles(transitionType: string, animatedValue: Animated.Value) {
  if (transitionType === 'none' || transitionType === 'custom') return {};
  if (transitionType === 'opacity') return { opacity: animatedValue };
  const [property, outOfView] = SHIFTS.get(transitionType) ?? LEFT;
  const shift = animatedValue.interpolate({ inputRange: [0, 1], outputRange: [outOfView, 0] });
  return { transform: [{ [property]: shift } as unknown as { translateX: typeof shift }] };
}

interface Props {
  style?: StyleProp<ViewStyle>;
  testID?: string;
  children?: ReactNode;
}

/** Animates a screen according to its transition. */
export function ScreenAnimation({ style, testID, children }: Props) {
  const { animatedValue, transitionType } = useContext(ScreenContext);
  const moved = useMemo(
    () => animatedValue && getAnimatedStyles(transitionType, animatedValue),
    [animatedValue, transitionType],
  );
  return (
    <Animated.View testID={testID} style={[StyleSheet.absoluteFill, style, moved]}>
      {children}
    </Animated.View>
  );
}
