import { StyleSheet, View, type ViewProps, type ViewStyle } from 'react-native';
import { screen } from '#/platform/screen';
import type { Side } from '#/platform/screen/types';
import { getSafeAreaViewInset } from './getSafeAreaViewInset';
import { useWindowSize } from './useWindowSize';

type Inset = 'always' | 'never' | number;

export interface SafeAreaViewProps extends ViewProps {
  /** Inset mode per side. Sides without an entry get no inset. */
  forceInset?: Partial<Record<Side, Inset>> | null;
}

const EVERY_SIDE = { top: 'always', bottom: 'always', left: 'always', right: 'always' } as const;

const PADDINGS = [
  ['top', 'paddingTop', 'paddingVertical'],
  ['bottom', 'paddingBottom', 'paddingVertical'],
  ['left', 'paddingLeft', 'paddingHorizontal'],
  ['right', 'paddingRight', 'paddingHorizontal'],
] as const;

function resolveInset(side: Side, inset: Inset): number {
  if (typeof inset === 'number') return inset;
  if (inset === 'never') return 0;
  return side === 'top' ? getSafeAreaViewInset('top') : screen.insets()[side];
}

/** Insets its children to avoid notches and system bars. */
export function SafeAreaView({ forceInset = EVERY_SIDE, style, ...rest }: SafeAreaViewProps) {
  // The insets change with the window.
  useWindowSize();
  const flatStyle: ViewStyle = StyleSheet.flatten(style) ?? {};
  const padding: ViewStyle = {};
  for (const [side, name, axisName] of PADDINGS) {
    const inset = resolveInset(side, forceInset?.[side] ?? 'never');
    const basePadding = flatStyle[name] ?? flatStyle[axisName] ?? flatStyle.padding;
    if (inset) padding[name] = inset + (typeof basePadding === 'number' ? basePadding : 0);
  }
  return <View {...rest} style={[style, padding]} />;
}
