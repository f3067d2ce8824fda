import { View, type ViewProps } from 'react-native';
import { safeArea } from '#/platform/safeArea';
import type { Side } from '#/platform/safeArea/types';
import { getSafeAreaViewInset } from './getSafeAreaViewInset';

type Inset = 'always' | 'never' | number;

export interface SafeAreaViewProps extends ViewProps {
  /** What to keep clear at each side; a side without an entry is left alone. */
  forceInset?: Partial<Record<Side, Inset>> | null;
}

const EVERY_SIDE = { top: 'always', bottom: 'always', left: 'always', right: 'always' } as const;

/** Keeps what it holds clear of notches and of the system's bars. */
export function SafeAreaView({ forceInset = EVERY_SIDE, style, ...rest }: SafeAreaViewProps) {
  const inset = (side: Side) => {
    const wanted = forceInset?.[side] ?? 'never';
    if (wanted !== 'always') return wanted === 'never' ? 0 : wanted;
    return side === 'top' ? getSafeAreaViewInset('top') : safeArea.inset(side);
  };
  const padding = {
    paddingTop: inset('top'),
    paddingBottom: inset('bottom'),
    paddingLeft: inset('left'),
    paddingRight: inset('right'),
  };
  return <View {...rest} style={[style, padding]} />;
}
