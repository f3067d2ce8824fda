import type { ReactNode } from 'react';
import type { ColorValue, StyleProp, ViewStyle } from 'react-native';

/** In fractions of the view: x grows to the right, y downwards. */
export interface Point {
  x: number;
  y: number;
}

export interface LinearGradientProps {
  colors: readonly [ColorValue, ColorValue, ...ColorValue[]];
  /** Colour stops from 0 to 1; evenly spaced by default. */
  locations?: readonly [number, number, ...number[]];
  /** From the middle of the top edge to that of the bottom edge, unless given. */
  start?: Point;
  end?: Point;
  /** In place of the two points: the direction in degrees, 0 upwards, 90 to the right. */
  angle?: number;
  style?: StyleProp<ViewStyle>;
  testID?: string;
  children?: ReactNode;
}
