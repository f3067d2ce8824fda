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
  /** Defaults to top center, with `end` at bottom center. */
  start?: Point;
  end?: Point;
  /** Overrides `start` and `end`. In degrees: 0 is up, 90 is right. */
  angle?: number;
  style?: StyleProp<ViewStyle>;
  testID?: string;
  children?: ReactNode;
}
