import { useLayoutEffect, useRef } from 'react';
import { View, type ViewProps } from 'react-native';
import type { MovingViewProps } from './types';

type Property = MovingViewProps['property'];

/** Steps by which the browser follows the easing; it goes straight from one to the next. */
const STEPS = 24;

const cssOf = (property: Property, value: number) =>
  property === 'opacity' ? { opacity: value } : { transform: `${property}(${value}px)` };

interface Movement {
  animation: Animation;
  valueAt(progress: number): number;
}

/** Where the view is on its way. */
const currentValue = ({ animation, valueAt }: Movement) =>
  valueAt(animation.effect?.getComputedTiming().progress ?? 1);

/** A view that moves between two places. It stays smooth while the script is busy drawing what is in it. */
export function MovingView(props: MovingViewProps) {
  const { property, expanded, animateToInitialValue = false } = props;
  const view = useRef<View>(null);
  const latest = useRef(props);
  latest.current = props;
  const settled = useRef(animateToInitialValue ? undefined : expanded);
  const movement = useRef<Movement>(undefined);

  // Before the browser paints: the view must never show in the place that it is only on its way to.
  useLayoutEffect(() => {
    if (settled.current === expanded) return;
    settled.current = expanded;
    const element = view.current as unknown as HTMLElement;
    const { property, valueExpanded, valueCollapsed, duration, easing } = latest.current;
    const [from, to] = expanded ? [valueCollapsed, valueExpanded] : [valueExpanded, valueCollapsed];
    const running = movement.current;
    const start = running ? currentValue(running) : from;
    running?.animation.cancel();

    const valueAt = (progress: number) => start + (to - start) * easing(progress);
    const steps = Array.from({ length: STEPS + 1 }, (_, step) => cssOf(property, valueAt(step / STEPS)));
    const animation = element.animate(steps, { duration });
    movement.current = { animation, valueAt };
    const end = (finished: boolean) => () => {
      if (movement.current?.animation === animation) movement.current = undefined;
      latest.current.onAnimationComplete?.({ finished });
    };
    animation.onfinish = end(true);
    animation.oncancel = end(false);
  }, [expanded]);

  useLayoutEffect(() => () => movement.current?.animation.cancel(), []);

  const value = expanded ? props.valueExpanded : props.valueCollapsed;
  const rest = property === 'opacity' ? { opacity: value } : value ? cssOf(property, value) : undefined;
  return (
    <View ref={view} testID={props.testID} style={[props.style, rest]}>
      {props.children}
    </View>
  );
}

/** What views move in: it hides what is outside, and never scrolls to a field in a view that is still on its way. */
export const MovingFrame = ({ style, ...rest }: ViewProps) => (
  <View {...rest} style={[style, { overflow: 'clip' as 'hidden' }]} />
);
