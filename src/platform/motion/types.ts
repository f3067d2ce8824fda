import type { ReactNode } from 'react';
import type { StyleProp, ViewStyle } from 'react-native';

export interface MovingViewProps {
  property: 'translateX' | 'translateY' | 'opacity';
  valueExpanded: number;
  valueCollapsed: number;
  /** Each change moves the view to the other value, from wherever it is. */
  expanded: boolean;
  /** Starts from the other value and moves at once to that of `expanded`. */
  animateToInitialValue?: boolean;
  /** In milliseconds. */
  duration: number;
  easing: (progress: number) => number;
  /** Also when the movement was cut short. */
  onAnimationComplete?: (result: { finished: boolean }) => void;
  style?: StyleProp<ViewStyle>;
  testID?: string;
  children?: ReactNode;
}
