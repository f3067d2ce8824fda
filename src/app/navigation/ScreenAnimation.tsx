import { type ReactNode, useContext, useMemo } from 'react';
import { Animated, type StyleProp, StyleSheet, type ViewStyle } from 'react-native';
import { screen } from '#/platform/screen';
import { ScreenContext } from './ScreenContext';

type Translation = [property: 'translateX' | 'translateY', side: 'width' | 'height', sign: number];

const TRANSLATIONS = new Map<string, Translation>([
  ['left', ['translateX', 'width', -1]],
  ['right', ['translateX', 'width', 1]],
  ['top', ['translateY', 'height', -1]],
  ['bottom', ['translateY', 'height', 1]],
]);
const LEFT: Translation = ['translateX', 'width', -1];

/** Returns the style of a screen at a transition progress from 0 to 1. @public */
export function getAnimatedStyles(transitionType: string, animatedValue: Animated.Value) {
  if (transitionType === 'none' || transitionType === 'custom') return {};
  if (transitionType === 'opacity') return { opacity: animatedValue };
  const [property, side, sign] = TRANSLATIONS.get(transitionType) ?? LEFT;
  const offscreen = sign * screen.window()[side];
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
