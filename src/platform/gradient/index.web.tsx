import { useState } from 'react';
import { type LayoutChangeEvent, View, type ViewStyle } from 'react-native';
import { cssGradient } from './cssGradient';
import type { LinearGradientProps } from './types';

const TOP = { x: 0.5, y: 0 };
const BOTTOM = { x: 0.5, y: 1 };

/** A view filled with a linear gradient. */
export function LinearGradient({
  colors,
  locations,
  start = TOP,
  end = BOTTOM,
  angle,
  style,
  testID,
  children,
}: LinearGradientProps) {
  const [size, setSize] = useState({ width: 1, height: 1 });
  // Only diagonal gradients depend on the view's size; the others do not wait for layout.
  const isDiagonal = angle === undefined && start.x !== end.x && start.y !== end.y;
  const direction = angle ?? { start, end };
  const background = { backgroundImage: cssGradient(colors, locations, direction, size) } as ViewStyle;
  const measure = ({ nativeEvent: { layout } }: LayoutChangeEvent) =>
    setSize((previous) =>
      previous.width === layout.width && previous.height === layout.height ? previous : layout,
    );
  return (
    <View style={[style, background]} testID={testID} onLayout={isDiagonal ? measure : undefined}>
      {children}
    </View>
  );
}
