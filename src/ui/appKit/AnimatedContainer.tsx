import { memo, type ReactNode, useEffect, useRef, useState } from 'react';
import { Animated, Easing, type EasingFunction, type StyleProp, type ViewStyle } from 'react-native';
import { screen } from '#/platform/screen';
import { NATIVE_DRIVER } from './nativeDriver';

const WINDOW = screen.window();
const EASE = Easing.inOut(Easing.ease);

export interface AnimatedContainerProps {
  property: 'translateX' | 'translateY' | 'opacity';
  valueExpanded: number;
  valueCollapsed: number;
  expanded: boolean;
  /** Starts from the other value and moves at once to that of `expanded`. */
  animateToInitialValue?: boolean;
  duration?: number;
  easing?: EasingFunction;
  height?: number;
  style?: StyleProp<ViewStyle>;
  pointerEvents?: ViewStyle['pointerEvents'];
  onAnimationComplete?: (result: { finished: boolean }) => void;
  testID?: string;
  children?: ReactNode;
}

/** Slides or fades what it holds between two values of one property, whenever `expanded` changes. */
export const AnimatedContainer = memo(function AnimatedContainer(props: AnimatedContainerProps) {
  const { property, expanded, animateToInitialValue = false, height = WINDOW.height } = props;
  const [value] = useState(
    () => new Animated.Value(expanded !== animateToInitialValue ? props.valueExpanded : props.valueCollapsed),
  );
  const latest = useRef(props);
  latest.current = props;
  const settled = useRef(animateToInitialValue ? undefined : expanded);

  useEffect(() => {
    if (settled.current === expanded) return;
    settled.current = expanded;
    const { valueExpanded, valueCollapsed, duration = 200, easing = EASE } = latest.current;
    Animated.timing(value, {
      toValue: expanded ? valueExpanded : valueCollapsed,
      duration,
      easing,
      useNativeDriver: NATIVE_DRIVER,
    }).start(({ finished }) => latest.current.onAnimationComplete?.({ finished }));
  }, [expanded, value]);

  useEffect(() => () => value.stopAnimation(), [value]);

  return (
    <Animated.View
      testID={props.testID}
      style={[
        { position: 'absolute', backgroundColor: 'white', width: WINDOW.width, height },
        props.pointerEvents && { pointerEvents: props.pointerEvents },
        props.style,
        property === 'opacity' ? { opacity: value } : { transform: [{ [property]: value }] as never },
      ]}
    >
      {props.children}
    </Animated.View>
  );
});
