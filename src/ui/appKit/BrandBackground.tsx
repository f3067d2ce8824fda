import type { ReactNode } from 'react';
import type { StyleProp, ViewStyle } from 'react-native';
import { LinearGradient } from '#/platform/gradient';
import type { Point } from '#/platform/gradient/types';
import { Colors } from './Colors';

const BOTTOM_LEFT = { x: 0, y: 1 };
const TOP_RIGHT = { x: 1, y: 0 };
const BRAND = [Colors.Pink, Colors.Purple] as const;

export interface BrandBackgroundProps {
  start?: Point;
  end?: Point;
  style?: StyleProp<ViewStyle>;
  children?: ReactNode;
}

/** Fills its parent with the brand gradient. */
export function BrandBackground({
  start = BOTTOM_LEFT,
  end = TOP_RIGHT,
  style,
  children,
}: BrandBackgroundProps) {
  return (
    <LinearGradient
      colors={BRAND}
      start={start}
      end={end}
      style={[{ flexGrow: 1, flexShrink: 1, alignItems: 'center', justifyContent: 'center' }, style]}
    >
      {children}
    </LinearGradient>
  );
}
