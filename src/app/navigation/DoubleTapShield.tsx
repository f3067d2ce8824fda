import { useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { TransitionStates } from '#/core/types/TransitionStates';
import type { StackEntry } from './ScreenStack';

const DURATION_MS = 300;

/**
 * Covers a screen that was uncovered without a transition for a moment, so that the second press of a double tap on the
 * way out does not act on it.
 */
export function DoubleTapShield({ entries }: { entries: readonly StackEntry[] }) {
  const [previous, setPrevious] = useState(entries);
  const [uncovered, setUncovered] = useState<string>();
  const top = entries.at(-1)?.identifier;
  if (previous !== entries) {
    setPrevious(entries);
    const left = previous.at(-1);
    const isBack = left?.identifier !== top && previous.some(({ identifier }) => identifier === top);
    if (isBack && left?.transitionState === TransitionStates.AT_REST) setUncovered(top);
  }
  useEffect(() => {
    if (!uncovered) return;
    const timer = setTimeout(() => setUncovered(undefined), DURATION_MS);
    return () => clearTimeout(timer);
  }, [uncovered]);
  return (
    uncovered && uncovered === top && <View testID="double_tap_shield" style={StyleSheet.absoluteFill} />
  );
}
