import { Easing } from 'react-native';
import { UnidirectionalAnimation } from '#/ui/panelKit/animations';

/** In milliseconds. */
export const WIN_TRANSITION_DURATION = 2500;

export const winAnimation = new UnidirectionalAnimation({
  duration: WIN_TRANSITION_DURATION,
  easing: Easing.linear,
  useNativeDriver: true,
});

/** Restarts the slide of the level-won panel. */
export function beginWinTransition(): void {
  winAnimation.startAnimating();
}
