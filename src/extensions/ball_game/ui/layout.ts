import type { Animated } from 'react-native';
import { PANEL_GAP } from '#/editor/manager/pickerAnimation';
import { useWindowSize } from '#/ui/appKit/useWindowSize';

const SCREEN_COLUMN_HEIGHT = 338;
export const SCREEN_COLUMN_SCALE = 0.65;
/** What a screen leaves free for the controls at the top of the view, and below itself. */
const TOP_MARGIN = 100;
const BOTTOM_MARGIN = 12;

/** The column that holds a screen's content, which may overflow it evenly above and below. */
export const screenContainerStyle = {
  height: SCREEN_COLUMN_HEIGHT,
  alignItems: 'center',
  justifyContent: 'center',
} as const;

/** Returns measures of the window, and re-renders when it is resized. */
export function useScreenLayout() {
  const { width, height } = useWindowSize();
  const pushUp = 0.6 * (height - SCREEN_COLUMN_HEIGHT);
  return {
    xScreen: (fraction: number) => fraction * width,
    yScreen: (fraction: number) => fraction * height,
    getScreenPushUpAmount: () => pushUp,
    /** Returns the transform that fits the column's content into a low window. */
    getScreenFit(contentHeight: number) {
      const scale = Math.min(
        SCREEN_COLUMN_SCALE,
        (height - TOP_MARGIN - BOTTOM_MARGIN) / Math.max(1, contentHeight),
      );
      const top = height - PANEL_GAP - pushUp - (SCREEN_COLUMN_HEIGHT + scale * contentHeight) / 2;
      return { transform: [{ translateY: Math.max(0, TOP_MARGIN - top) }, { scale }] };
    },
  };
}

export function getXScreenStyle(translateX: Animated.WithAnimatedValue<number>) {
  return { transform: [{ translateX }] };
}
