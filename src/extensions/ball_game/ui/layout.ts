import type { Animated } from 'react-native';
import { useWindowSize } from '#/ui/appKit/useWindowSize';

const SCREEN_COLUMN_HEIGHT = 338;
export const SCREEN_COLUMN_SCALE = 0.65;

/** The column that holds a screen's content, which may overflow it evenly above and below. */
export const screenContainerStyle = {
  height: SCREEN_COLUMN_HEIGHT,
  alignItems: 'center',
  justifyContent: 'center',
  transform: [{ scale: SCREEN_COLUMN_SCALE }],
} as const;

/** Returns measures of the window, and re-renders when it is resized. */
export function useScreenLayout() {
  const { width, height } = useWindowSize();
  return {
    xScreen: (fraction: number) => fraction * width,
    yScreen: (fraction: number) => fraction * height,
    getScreenPushUpAmount: () => 0.6 * (height - SCREEN_COLUMN_HEIGHT),
  };
}

export function getXScreenStyle(translateX: Animated.WithAnimatedValue<number>) {
  return { transform: [{ translateX }] };
}
