import type { ReactNode } from 'react';
import { type StyleProp, View, type ViewStyle } from 'react-native';
import { device } from '#/platform/device';

const SMALL = 16;
const LARGE = 40;

export interface SquircleProps {
  radius?: number;
  allSmall?: boolean;
  topLarge?: boolean;
  bottomLarge?: boolean;
  style?: StyleProp<ViewStyle>;
  children?: ReactNode;
}

const all = (radius: number): ViewStyle => ({ borderRadius: radius });
const top = (radius: number): ViewStyle => ({ borderTopLeftRadius: radius, borderTopRightRadius: radius });
const bottom = (radius: number): ViewStyle => ({
  borderBottomLeftRadius: radius,
  borderBottomRightRadius: radius,
});

/** Clips its children to rounded corners. */
export function Squircle({
  radius: radiusProp = 0,
  allSmall = false,
  topLarge = false,
  bottomLarge = false,
  style = {},
  children,
}: SquircleProps) {
  const uniform = radiusProp || (allSmall ? SMALL : 0);
  const radius = uniform || (topLarge || bottomLarge ? LARGE : 0);
  const corners = topLarge ? top : bottomLarge ? bottom : all;
  if (device.os === 'ios') {
    const clip: ViewStyle = { overflow: 'hidden', borderCurve: 'continuous' };
    return <View style={[style, clip, (uniform ? all : corners)(radius)]}>{children}</View>;
  }
  const clip: ViewStyle = { overflow: 'hidden', ...corners(radius) };
  // Callers rely on this precedence: the corners override a style array, but a single style overrides the corners.
  return <View style={Array.isArray(style) ? [style, clip] : [clip, style]}>{children}</View>;
}
