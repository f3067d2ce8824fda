import { Easing } from 'react-native';
import { BidirectionalAnimation, UnidirectionalAnimation } from '#/ui/panelKit/animations';

const QUICK = { inDuration: 200, outDuration: 200 };
/** Rests for a moment at both ends. */
const PADDED_RANGE = [0, 0.1, 0.9, 1];
/** Rises until 0.9, then jumps back. */
const PULSE = [0, 0.9, 0.9, 1];

/** Creates the animations of one create button, and the styles that they drive. */
export function createNoteCreateViewAnimations() {
  const fade = new BidirectionalAnimation({ ...QUICK, initialValue: 1 });
  const rise = new BidirectionalAnimation({
    ...QUICK,
    inputRange: PADDED_RANGE,
    outputRange: [0, 0, -50, -50],
  });
  const turn = new BidirectionalAnimation({
    inDuration: 100,
    outDuration: 100,
    inEasing: Easing.linear,
    outEasing: Easing.linear,
    inputRange: [0, 1],
    outputRange: ['0deg', '45deg'],
  });
  const jump = new UnidirectionalAnimation({
    duration: 200,
    inputRange: [0, 0.5, 1],
    outputRange: [1, 1.3, 1],
  });
  const pulse = new UnidirectionalAnimation({ duration: 1300 });
  const grow = new BidirectionalAnimation(QUICK);
  const pulsing = (...outputRange: number[]) => pulse.getInterpolation({ inputRange: PULSE, outputRange });
  const growing = (from: number, to: number) =>
    grow.getInterpolation({ inputRange: PADDED_RANGE, outputRange: [from, from, to, to] });

  return {
    animateCoachmarkFadeIn: () => fade.startAnimatingIn(),
    animateCoachmarkFadeOut: () => fade.startAnimatingOut(),
    animateCoachmarkUp: () => rise.startAnimatingIn(),
    animateCoachmarkDown: () => rise.startAnimatingOut(),
    stopAnimatingCoachmarkUp: () => rise.stopAnimating(),
    animateToX: () => turn.startAnimatingIn(),
    animateToPlus: () => turn.startAnimatingOut(),
    animateJump: () => jump.startAnimating(),
    animateBeginPulse: () => pulse.startAnimating(),
    animateEndPulse: () => pulse.reset(),
    animateGrow() {
      grow.stopAnimating();
      grow.startAnimatingIn();
    },
    animateShrink() {
      grow.stopAnimating();
      grow.startAnimatingOut();
    },

    getCoachmarkStyle: () => ({
      opacity: fade.getInterpolation(),
      transform: [{ translateY: rise.getInterpolation() }],
    }),
    getRingPulseStyle: () => ({
      transform: [{ translateY: pulsing(0, -150, 0, 0) }, { scale: pulsing(1, 2, 1, 1) }],
    }),
    getRingEnlargeStyle: () => ({ transform: [{ translateY: growing(0, -14) }, { scale: growing(1, 2.5) }] }),
    getRingEnlargeTranslateStyle: () => ({ transform: [{ translateY: growing(0, -14) }] }),
    getIconJumpStyle: () => ({ transform: [{ scale: jump.getInterpolation() }] }),
    getIconRotateStyle: () => ({ transform: [{ rotate: turn.getInterpolation() }] }),
    getRingOpacityStyle: (isDragging: boolean) => ({ opacity: pulsing(isDragging ? 0 : 1, 0, 0, 1) }),
    getRingDotBackgroundColorStyle: () => ({
      backgroundColor: pulse.getInterpolation({
        inputRange: [0, 0.01, 1],
        outputRange: ['transparent', 'white', 'white'],
      }),
    }),
  };
}
