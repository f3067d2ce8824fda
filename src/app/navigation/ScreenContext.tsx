import { createContext, type ReactNode, useLayoutEffect, useMemo, useState } from 'react';
import { Animated, type EasingFunction } from 'react-native';
import { type TransitionState, TransitionStates } from '#/core/types/TransitionStates';
import { device } from '#/platform/device';
import { useLatest } from '#/platform/hooks/useLatest';
import { getLogger } from '#/runtime/logging/getLogger';

const log = getLogger('Transitions');

/** In milliseconds. */
export const DEFAULT_TRANSITION_DURATION = 250;

/** Transition state, for screens that run a custom animation. */
export interface ScreenTransitionValue {
  /** From 0 (hidden) to 1 (fully visible). */
  animatedValue: Animated.Value | undefined;
  transitionType: string;
  transitionState: TransitionState | '';
}

export const ScreenContext = createContext<ScreenTransitionValue>({
  animatedValue: undefined,
  transitionType: 'default',
  transitionState: '',
});

function startValue(transitionState: TransitionState, transitionType: string): number {
  const isInstant = transitionType === 'none';
  if (transitionState === TransitionStates.TRANSITION_IN) return isInstant ? 1 : 0;
  if (transitionState === TransitionStates.TRANSITION_OUT) return isInstant ? 0 : 1;
  if (transitionState !== TransitionStates.AT_REST) {
    log.error(`Unsupported transition state ${transitionState}`);
  }
  return 1;
}

interface Props {
  transitionType?: string | null;
  /** In milliseconds. */
  duration?: number | null;
  transitionState: TransitionState;
  easing?: EasingFunction;
  onAnimationComplete?: () => void;
  children?: ReactNode;
}

/** Runs one screen's transition, and provides its progress. */
export function ScreenContextContainer({ transitionState, children, ...props }: Props) {
  const transitionType = props.transitionType ?? 'left';
  const [animatedValue] = useState(() => new Animated.Value(startValue(transitionState, transitionType)));
  const latest = useLatest(props);

  // Before the first paint, so that a screen without an animation is at rest immediately.
  useLayoutEffect(() => {
    if (transitionState === TransitionStates.AT_REST) return;
    const { duration, easing } = latest.current;
    if (latest.current.transitionType === 'none') {
      latest.current.onAnimationComplete?.();
      return;
    }
    const toValue = transitionState === TransitionStates.TRANSITION_OUT ? 0 : 1;
    const animation = Animated.timing(animatedValue, {
      toValue,
      duration: duration ?? DEFAULT_TRANSITION_DURATION,
      easing,
      useNativeDriver: device.os !== 'web',
    });
    let isInterrupted = false;
    animation.start(() => {
      if (isInterrupted) return;
      animatedValue.setValue(toValue);
      latest.current.onAnimationComplete?.();
    });
    return () => {
      isInterrupted = true;
      animation.stop();
    };
  }, [animatedValue, transitionState]);

  const value = useMemo(
    () => ({ animatedValue, transitionType, transitionState }),
    [animatedValue, transitionType, transitionState],
  );
  return <ScreenContext value={value}>{children}</ScreenContext>;
}
