import type { ReactNode } from 'react';
import type { StyleProp, ViewStyle } from 'react-native';

export interface MovingViewProps {
  property: 'translateX' | 'translateY' | 'opacity';
  valueExpanded: number;
  valueCollapsed: number;
  /** Each change animates from the current value to the other one. */
  expanded: boolean;
  /** On mount, animates from the opposite value to the one that `expanded` selects. */
  animateToInitialValue?: boolean;
  /** In milliseconds. */
  duration: number;
  easing: (progress: number) => number;
  /** Also called when the animation is interrupted. */
  onAnimationComplete?: (result: { finished: boolean }) => void;
  style?: StyleProp<ViewStyle>;
  testID?: string;
  children?: ReactNode;
}
