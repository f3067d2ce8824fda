import { useLayoutEffect, useRef } from 'react';
import { View } from 'react-native';
import type { MovingViewProps } from './types';

type Property = MovingViewProps['property'];

/** Steps by which the browser follows the easing; it goes straight from one to the next. */
const STEPS = 24;

const cssOf = (property: Property, value: number) =>
  property === 'opacity' ? { opacity: value } : { transform: `${property}(${value}px)` };

/** Where the view is on its way. */
function currentValue(element: HTMLElement, property: Property): number {
  const { opacity, transform } = getComputedStyle(element);
  if (property === 'opacity') return Number(opacity);
  const matrix = new DOMMatrix(transform);
  return property === 'translateX' ? matrix.m41 : matrix.m42;
}

/** A view that moves between two places. It stays smooth while the script is busy drawing what is in it. */
export function MovingView(props: MovingViewProps) {
  const { property, expanded, animateToInitialValue = false } = props;
  const view = useRef<View>(null);
  const latest = useRef(props);
  latest.current = props;
  const settled = useRef(animateToInitialValue ? undefined : expanded);
  const movement = useRef<Animation>(undefined);

  // Before the browser paints: the view must never show in the place that it is only on its way to.
  useLayoutEffect(() => {
    if (settled.current === expanded) return;
    settled.current = expanded;
    const element = view.current as unknown as HTMLElement;
    const { property, valueExpanded, valueCollapsed, duration, easing } = latest.current;
    const [from, to] = expanded ? [valueCollapsed, valueExpanded] : [valueExpanded, valueCollapsed];
    const running = movement.current;
    const start = running ? currentValue(element, property) : from;
    running?.cancel();

    const steps = Array.from({ length: STEPS + 1 }, (_, step) =>
      cssOf(property, start + (to - start) * easing(step / STEPS)),
    );
    const started = element.animate(steps, { duration });
    movement.current = started;
    const end = (finished: boolean) => () => {
      if (movement.current === started) movement.current = undefined;
      latest.current.onAnimationComplete?.({ finished });
    };
    started.onfinish = end(true);
    started.oncancel = end(false);
  }, [expanded]);

  useLayoutEffect(() => () => movement.current?.cancel(), []);

  const value = expanded ? props.valueExpanded : props.valueCollapsed;
  const rest = property === 'opacity' ? { opacity: value } : value ? cssOf(property, value) : undefined;
  return (
    <View ref={view} testID={props.testID} style={[props.style, rest]}>
      {props.children}
    </View>
  );
}
