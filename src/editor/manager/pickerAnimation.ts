import { Easing } from 'react-native';
import { BidirectionalAnimation } from '#/ui/panelKit/animations';

/** The height of the picker above the bottom safe-area inset. */
export const BAR_HEIGHT = 50;
/** How much further than its own height the hidden picker travels. @public */
export const CURVE_HEIGHT = 40;

/** The gap between a panel and the picker, or the window's bottom edge. */
export const PANEL_GAP = 20;
const SLIDE_MS = 200;

/** Creates the picker's slide animation: 1 is shown, 0 hidden. */
export function createPickerAnimation(isShown: boolean): BidirectionalAnimation {
  return new BidirectionalAnimation({
    initialValue: isShown ? 1 : 0,
    inDuration: SLIDE_MS,
    outDuration: SLIDE_MS,
    inEasing: Easing.linear,
    outEasing: Easing.linear,
    useNativeDriver: true,
  });
}

/** Returns the offsets of the panel slot from the shown picker's top edge, and of the picker from its shown position. */
export function createPickerInterpolations(animation: BidirectionalAnimation, bottomInset: number) {
  const slide = (hidden: number, shown: number) =>
    animation.getInterpolation({ inputRange: [0, 1], outputRange: [hidden, shown] });
  return {
    extensionYTranslation: slide(BAR_HEIGHT - PANEL_GAP, -PANEL_GAP),
    pickerYTranslation: slide(BAR_HEIGHT + CURVE_HEIGHT + bottomInset, 0),
  };
}
