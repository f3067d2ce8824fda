import { useState } from 'react';
import { Easing } from 'react-native';
import { MovingView } from '#/platform/motion';
import type { MovingViewProps } from '#/platform/motion/types';

const EASING = Easing.inOut(Easing.ease);

type Props = Omit<MovingViewProps, 'expanded' | 'easing' | 'onAnimationComplete'> & { isOpen: boolean };

/** Animates its children in and out. Once closed they stay mounted, but take no touches or keyboard focus. */
export function Reveal({ isOpen, style, ...motion }: Props) {
  const [isVisible, setVisible] = useState(isOpen);
  if (isOpen && !isVisible) setVisible(true);
  return (
    <MovingView
      {...motion}
      expanded={isOpen}
      easing={EASING}
      onAnimationComplete={({ finished }) => finished && setVisible(isOpen)}
      style={[style, !isOpen && { pointerEvents: 'none' }, !isVisible && { display: 'none' }]}
    />
  );
}
