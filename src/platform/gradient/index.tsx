import { LinearGradient as Native } from 'expo-linear-gradient';
import { useState } from 'react';
import { alongAngle } from './alongAngle';
import type { LinearGradientProps } from './types';

const TOP = { x: 0.5, y: 0 };
const BOTTOM = { x: 0.5, y: 1 };

/** A view filled with a linear gradient. */
export function LinearGradient({ angle, start = TOP, end = BOTTOM, ...rest }: LinearGradientProps) {
  const [size, setSize] = useState({ width: 1, height: 1 });
  if (angle === undefined) return <Native {...rest} start={start} end={end} />;
  return (
    <Native
      {...rest}
      {...alongAngle(angle, size.width, size.height)}
      onLayout={(event) => setSize(event.nativeEvent.layout)}
    />
  );
}
