import { RefreshControl as NativeRefreshControl } from 'react-native';
import type { RefreshControlProps } from './types';

/** Pull to refresh, for the `refreshControl` prop of a vertical list. */
export function RefreshControl({ tintColor, backgroundColor, ...rest }: RefreshControlProps) {
  return (
    <NativeRefreshControl
      {...rest}
      tintColor={tintColor}
      colors={tintColor ? [tintColor] : undefined}
      progressBackgroundColor={backgroundColor}
    />
  );
}
