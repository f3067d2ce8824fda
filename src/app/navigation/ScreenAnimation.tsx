import { type ReactNode, useContext, useMemo } from 'react';
import { Animated, type StyleProp, StyleSheet, type ViewStyle } from 'react-native';
import { screen } from '#/platform/screen';
import { ScreenContext } from './ScreenContext';

const { width: WIDTH, height: HEIGHT } = screen.window();

type Translation = [property: 'translateX' | 'translateY', offscreen: number];

const TRANSLATIONS = new Map<string, Translation>([
  ['left', ['translateX', -WIDTH]],
  ['right', ['translateX', WIDTH]],
  ['top', ['translateY', -HEIGHT]],
  ['bottom', ['translateY', HEIGHT]],
]);
const LEFT: Translation = ['translateX', -WIDTH];

/** Returns the style of a screen at a transition progress from 0 to 1. */
export function getAnimatedStyles(transitionType: string, animatedValue: Animated.Value) {
  if (transitionType === 'none' || transitionType === 'custom') return {};
  if (transitionType === 'opacity') return { opacity: animatedValue };
  const [property, offscreen] = TRANSLATIONS.get(transitionType) ?? LEFT;
  const translation = animatedValue.interpolate({ inputRange: [0, 1], outputRange: [offscreen, 0] });
  return { transform: [{ [property]: translation } as unknown as { translateX: typeof translation }] };
}

interface Props {
  style?: StyleProp<ViewStyle>;
  testID?: string;
  children?: ReactNode;
}

/** Animates a screen according to its transition. */
export function ScreenAnimation({ style, testID, children }: Props) {
  const { animatedValue, transitionType } = useContext(ScreenContext);
  const animatedStyle = useMemo(
    () => animatedValue && getAnimatedStyles(transitionType, animatedValue),
    [animatedValue, transitionType],
  );
  return (
    <Animated.View testID={testID} style={[StyleSheet.absoluteFill, style, animatedStyle]}>
      {children}
    </Animated.View>
  );
}
