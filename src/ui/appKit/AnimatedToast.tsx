import { type ReactNode, useContext, useEffect, useMemo, useState } from 'react';
import type { StyleProp, ViewStyle } from 'react-native';
import { AnimatedContainer } from './AnimatedContainer';
import { DimensionsContext } from './DimensionsContext';
import { TOAST_HEIGHT, Toast } from './Toast';

export interface AnimatedToastProps {
  expanded: boolean;
  message?: string;
  /** In milliseconds; 0 keeps it visible until `expanded` turns false. */
  collapseAfter?: number;
  duration?: number;
  topOffset?: number;
  height?: number;
  style?: StyleProp<ViewStyle>;
  children?: ReactNode;
}

/** A toast that slides in from the top and dismisses itself. */
export function AnimatedToast({
  expanded,
  message = '',
  collapseAfter = 0,
  duration = 500,
  topOffset = 0,
  height: heightProp,
  style,
  children,
}: AnimatedToastProps) {
  const height = heightProp || TOAST_HEIGHT;
  const { safeAreaTopInset } = useContext(DimensionsContext);
  const [timedOut, setTimedOut] = useState(false);

  // biome-ignore lint/correctness/useExhaustiveDependencies: the timer restarts whenever `expanded` changes
  useEffect(() => {
    if (!collapseAfter) return;
    setTimedOut(false);
    const timer = setTimeout(() => setTimedOut(true), collapseAfter);
    return () => clearTimeout(timer);
  }, [collapseAfter, expanded]);

  return useMemo(
    () => (
      <AnimatedContainer
        property="translateY"
        expanded={expanded && !timedOut}
        animateToInitialValue={expanded}
        valueExpanded={topOffset}
        valueCollapsed={-(height + safeAreaTopInset)}
        height={height}
        duration={duration}
        style={style}
      >
        {children ?? <Toast message={message} />}
      </AnimatedContainer>
    ),
    [children, duration, expanded, height, timedOut, message, safeAreaTopInset, style, topOffset],
  );
}
