import { useEffect, useRef, useState } from 'react';
import { Animated, View } from 'react-native';
import { BrandBackground } from './BrandBackground';
import { Colors } from './Colors';

const DURATION_MS = 200;
const LEFT = { x: 0, y: 0.5 };
const RIGHT = { x: 1, y: 0.5 };

export interface GradientBarProps {
  entireWidth: number;
  height: number;
  /** From 0 to 1. */
  percentFilled: number;
}

/** A progress bar. */
export function GradientBar({ entireWidth, height, percentFilled }: GradientBarProps) {
  const filled = entireWidth * percentFilled;
  const [width] = useState(() => new Animated.Value(filled));
  const settledWidth = useRef<number | undefined>(filled);

  // Every update restarts a running animation from its current value, even if the target is unchanged.
  useEffect(() => {
    if (settledWidth.current === filled) return;
    settledWidth.current = undefined;
    // The native driver cannot animate width.
    Animated.timing(width, { toValue: filled, duration: DURATION_MS, useNativeDriver: false }).start(
      ({ finished }) => {
        if (finished) settledWidth.current = filled;
      },
    );
  });
  useEffect(() => () => width.stopAnimation(), [width]);

  return (
    <View
      accessibilityRole="progressbar"
      aria-label="Progress"
      aria-valuemin={0}
      aria-valuemax={100}
      aria-valuenow={Math.round(percentFilled * 100)}
      style={{ width: entireWidth, height }}
    >
      <View
        style={{
          position: 'absolute',
          top: 0,
          right: 0,
          width: entireWidth,
          height,
          opacity: 0.2,
          backgroundColor: Colors.Purple,
        }}
      />
      <Animated.View style={{ position: 'absolute', left: 0, width, height }}>
        <BrandBackground start={LEFT} end={RIGHT} />
      </Animated.View>
    </View>
  );
}
