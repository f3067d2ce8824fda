import { useEffect, useRef, useState } from 'react';
import { ActivityIndicator, StyleSheet, View, type ViewStyle } from 'react-native';
import { useLatest } from '../hooks/useLatest';
import { attachPullGesture } from './attachPullGesture';
import type { RefreshControlProps } from './types';

const DISC = 40;
/** The disc moves half as far as the finger. A release at or past `TRIGGER` refreshes. */
const TRIGGER = 56;
const MAX_TRAVEL = 88;

/** Pull to refresh, for the `refreshControl` prop of a vertical list. It wraps the list's scroll view. */
export function RefreshControl({
  refreshing,
  onRefresh,
  tintColor = '#8b5ef4',
  backgroundColor = 'white',
  progressViewOffset = 0,
  children,
}: RefreshControlProps) {
  const frame = useRef<View>(null);
  const [travel, setTravel] = useState(0);
  const refresh = useLatest(refreshing ? undefined : onRefresh);

  useEffect(() => {
    const scroller = (frame.current as unknown as HTMLElement).firstElementChild as HTMLElement;
    let pulled = 0;
    const onPull = (distance: number) => {
      pulled = Math.min(MAX_TRAVEL, distance / 2);
      setTravel(pulled);
    };
    return attachPullGesture(scroller, {
      onPull,
      onRelease() {
        if (pulled >= TRIGGER) refresh.current?.();
        onPull(0);
      },
    });
  }, []);

  const position = refreshing ? TRIGGER : travel;
  return (
    <View ref={frame} style={styles.frame}>
      {children}
      <View
        aria-hidden={!refreshing}
        testID="refresh_indicator"
        style={[
          styles.disc,
          (refreshing || !travel) && SETTLING,
          {
            backgroundColor,
            top: progressViewOffset - DISC,
            opacity: position >= TRIGGER ? 1 : (0.7 * position) / TRIGGER,
            transform: [{ translateY: position }, { rotate: `${position * 4}deg` }],
          },
        ]}
      >
        <ActivityIndicator
          aria-label="Loading"
          animating={refreshing}
          hidesWhenStopped={false}
          color={tintColor}
        />
      </View>
    </View>
  );
}

const SETTLING = { transitionProperty: 'transform, opacity', transitionDuration: '200ms' } as ViewStyle;

const styles = StyleSheet.create({
  frame: { flexGrow: 1, flexShrink: 1, overflow: 'clip' as 'hidden' },
  disc: {
    position: 'absolute',
    alignSelf: 'center',
    alignItems: 'center',
    justifyContent: 'center',
    width: DISC,
    height: DISC,
    borderRadius: DISC / 2,
    boxShadow: '0 1px 4px rgba(0, 0, 0, 0.3)',
    pointerEvents: 'none',
  },
});
