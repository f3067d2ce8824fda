import { StyleSheet, View, type ViewProps, type ViewStyle } from 'react-native';
import { safeArea } from '#/platform/safeArea';
import type { Side } from '#/platform/safeArea/types';
import { getSafeAreaViewInset } from './getSafeAreaViewInset';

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

function points(side: Side, inset: Inset): number {
  if (typeof inset === 'number') return inset;
  if (inset === 'never') return 0;
  return side === 'top' ? getSafeAreaViewInset('top') : safeArea.inset(side);
}

/** Insets its children to avoid notches and system bars. */
export function SafeAreaView({ forceInset = EVERY_SIDE, style, ...rest }: SafeAreaViewProps) {
  const own: ViewStyle = StyleSheet.flatten(style) ?? {};
  const padding: ViewStyle = {};
  for (const [side, name, both] of PADDINGS) {
    const inset = points(side, forceInset?.[side] ?? 'never');
    const inside = own[name] ?? own[both] ?? own.padding;
    if (inset) padding[name] = inset + (typeof inside === 'number' ? inside : 0);
  }
  return <View {...rest} style={[style, padding]} />;
}
