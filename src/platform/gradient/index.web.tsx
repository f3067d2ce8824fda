import { useState } from 'react';
import { type LayoutChangeEvent, View, type ViewStyle } from 'react-native';
import type { LinearGradientProps } from './types';

const TOP = { x: 0.5, y: 0 };
const BOTTOM = { x: 0.5, y: 1 };

/** A view that is filled with colours running into each other. */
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
  const across = end.x - start.x;
  const down = end.y - start.y;
  // Only a slanted way depends on the shape of the view; the others never wait for their size.
  const slanted = angle === undefined && across !== 0 && down !== 0;
  const degrees = angle ?? 90 + (Math.atan2(down * size.height, across * size.width) * 180) / Math.PI;
  const stops = colors.map((color, index) => {
    const at = locations?.[index];
    return at === undefined ? String(color) : `${String(color)} ${at * 100}%`;
  });
  const background = { backgroundImage: `linear-gradient(${degrees}deg, ${stops.join(', ')})` } as ViewStyle;
  const measure = ({ nativeEvent: { layout } }: LayoutChangeEvent) =>
    setSize((held) => (held.width === layout.width && held.height === layout.height ? held : layout));
  return (
    <View style={[style, background]} testID={testID} onLayout={slanted ? measure : undefined}>
      {children}
    </View>
  );
}
