import { useEffect, useRef, useState } from 'react';
import { Animated, View, type ViewProps } from 'react-native';
import { useLatest } from '../hooks/useLatest';
import type { MovingViewProps } from './types';

/** A view that animates between two positions, off the JS thread. */
export function MovingView(props: MovingViewProps) {
  const { property, expanded, animateToInitialValue = false } = props;
  const [value] = useState(
    () => new Animated.Value(expanded !== animateToInitialValue ? props.valueExpanded : props.valueCollapsed),
  );
  const latest = useLatest(props);
  const settled = useRef(animateToInitialValue ? undefined : expanded);

  useEffect(() => {
    if (settled.current === expanded) return;
    settled.current = expanded;
    const { valueExpanded, valueCollapsed, duration, easing } = latest.current;
    Animated.timing(value, {
      toValue: expanded ? valueExpanded : valueCollapsed,
      duration,
      easing,
      useNativeDriver: true,
    }).start(({ finished }) => latest.current.onAnimationComplete?.({ finished }));
  }, [expanded, value]);

  useEffect(() => () => value.stopAnimation(), [value]);

  const animatedStyle =
    property === 'opacity' ? { opacity: value } : { transform: [{ [property]: value }] as never };
  return (
    <Animated.View testID={props.testID} style={[props.style, animatedStyle]}>
      {props.children}
    </Animated.View>
  );
}

/** Clipping container for moving views. */
export const MovingFrame = ({ style, ...restingStyle }: ViewProps) => (
  <View {...restingStyle} style={[style, { overflow: 'hidden' }]} />
);
