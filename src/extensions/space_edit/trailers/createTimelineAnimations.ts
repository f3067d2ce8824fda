import { Easing } from 'react-native';
import { UnidirectionalAnimation } from '#/ui/panelKit/animations';

/** Moves the play marker over `distance` points in `duration` milliseconds, without re-rendering the panel. */
export function createTimelineAnimations(duration: number, distance: number) {
  const animation = new UnidirectionalAnimation({ duration, easing: Easing.linear, useNativeDriver: true });
  const translateX = animation.getInterpolation({ inputRange: [0, 1], outputRange: [0, distance] });
  return {
    animatePlay: () => animation.startAnimating(),
    stopAnimatePlay: () => animation.stopAnimating(),
    getPlayMarkerStyle: () => ({ transform: [{ translateX }] }),
  };
}
