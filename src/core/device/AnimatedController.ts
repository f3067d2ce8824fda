import { type ReactNode, useEffect, useState } from 'react';
import { Animated } from 'react-native';

interface Props {
  index: number;
  /** The target value for each index. */
  values: readonly number[];
  config: { duration: number; useNativeDriver: boolean };
  children: (args: { animatedValue: Animated.Value }) => ReactNode;
}

/** Passes its child a value that animates whenever the index changes. */
export function AnimatedController({ index, values, config, children }: Props) {
  const toValue = values[index] ?? 0;
  const [animatedValue] = useState(() => new Animated.Value(toValue));
  const { duration, useNativeDriver } = config;
  useEffect(() => {
    const animation = Animated.timing(animatedValue, { toValue, duration, useNativeDriver });
    animation.start();
    return () => animation.stop();
  }, [animatedValue, toValue, duration, useNativeDriver]);
  return children({ animatedValue });
}
