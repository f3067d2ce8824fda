/*
 * Wraps the platform's refresh control and sets colours and offset after spreading the caller's
 * props, so callers cannot change them.
 */
import { useContext } from 'react';
import { RefreshControl } from '#/platform/refreshControl';
import type { RefreshControlProps } from '#/platform/refreshControl/types';
import { Colors } from '#/ui/appKit/Colors';
import { DimensionsContext } from '#/ui/appKit/DimensionsContext';

/** Pull to refresh in the colors of the feeds. */
export function FeedRefreshControl({ refreshing = false, ...props }: Partial<RefreshControlProps>) {
  // A top inset of 47 gives an offset of 87, which puts the spinner below the inset.
  const { safeAreaTopInset } = useContext(DimensionsContext);
  return (
    <RefreshControl
      {...props}
      refreshing={refreshing}
      tintColor={Colors.White}
      backgroundColor={Colors.BlackTrue}
      progressViewOffset={safeAreaTopInset + 40}
    />
  );
}
