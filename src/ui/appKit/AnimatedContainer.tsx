import { memo } from 'react';
import { Easing, type ViewStyle } from 'react-native';
import { MovingView } from '#/platform/motion';
import type { MovingViewProps } from '#/platform/motion/types';
import { useWindowSize } from './useWindowSize';

const EASE = Easing.inOut(Easing.ease);

export interface AnimatedContainerProps extends Omit<MovingViewProps, 'duration' | 'easing'> {
  duration?: number;
  easing?: MovingViewProps['easing'];
  height?: number;
  pointerEvents?: ViewStyle['pointerEvents'];
}

/** Animates one style property between two values whenever `expanded` changes. */
export const AnimatedContainer = memo(function AnimatedContainer({
  height,
  duration = 200,
  easing = EASE,
  pointerEvents,
  style,
  ...rest
}: AnimatedContainerProps) {
  const window = useWindowSize();
  return (
    <MovingView
      {...rest}
      duration={duration}
      easing={easing}
      style={[
        {
          position: 'absolute',
          backgroundColor: 'white',
          width: window.width,
          height: height ?? window.height,
        },
        pointerEvents && { pointerEvents },
        style,
      ]}
    />
  );
});
