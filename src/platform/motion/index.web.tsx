import { useLayoutEffect, useRef } from 'react';
import { View, type ViewProps } from 'react-native';
import { useLatest } from '../hooks/useLatest';
import type { MovingViewProps } from './types';

type Property = MovingViewProps['property'];

/** Number of linear keyframes that approximate the easing. */
const STEPS = 24;

const cssOf = (property: Property, value: number) =>
  property === 'opacity' ? { opacity: value } : { transform: `${property}(${value}px)` };

interface RunningAnimation {
  animation: Animation;
  valueAt(progress: number): number;
}

/** The current animated value. */
const currentValue = ({ animation, valueAt }: RunningAnimation) =>
  valueAt(animation.effect?.getComputedTiming().progress ?? 1);

/** A view that animates between two positions, off the JS thread. */
export function MovingView(props: MovingViewProps) {
  const { property, expanded, animateToInitialValue = false } = props;
  const view = useRef<View>(null);
  const latest = useLatest(props);
  const settled = useRef(animateToInitialValue ? undefined : expanded);
  const active = useRef<RunningAnimation>(undefined);

  // Layout effect: the view must not flash at its target position.
  useLayoutEffect(() => {
    if (settled.current === expanded) return;
    settled.current = expanded;
    const element = view.current as unknown as HTMLElement;
    const { property, valueExpanded, valueCollapsed, duration, easing } = latest.current;
    const [from, to] = expanded ? [valueCollapsed, valueExpanded] : [valueExpanded, valueCollapsed];
    const running = active.current;
    const start = running ? currentValue(running) : from;
    running?.animation.cancel();

    const valueAt = (progress: number) => start + (to - start) * easing(progress);
    const keyframes = Array.from({ length: STEPS + 1 }, (_, step) => cssOf(property, valueAt(step / STEPS)));
    const animation = element.animate(keyframes, { duration });
    active.current = { animation, valueAt };
    const end = (finished: boolean) => () => {
      if (active.current?.animation === animation) active.current = undefined;
      latest.current.onAnimationComplete?.({ finished });
    };
    animation.onfinish = end(true);
    animation.oncancel = end(false);
  }, [expanded]);

  useLayoutEffect(() => () => active.current?.animation.cancel(), []);

  const value = expanded ? props.valueExpanded : props.valueCollapsed;
  const restingStyle =
    property === 'opacity' ? { opacity: value } : value ? cssOf(property, value) : undefined;
  return (
    <View ref={view} testID={props.testID} style={[props.style, restingStyle]}>
      {props.children}
    </View>
  );
}

/** Clipping container for moving views; never scrolls to a focused field mid-animation. */
export const MovingFrame = ({ style, ...restingStyle }: ViewProps) => (
  <View {...restingStyle} style={[style, { overflow: 'clip' as 'hidden' }]} />
);
