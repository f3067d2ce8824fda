import { Dimensions, Platform } from 'react-native';
import { initialWindowMetrics, type Metrics } from 'react-native-safe-area-context';
import { Emitter } from '../events/Emitter';
import type { Screen, Size } from './types';

const NO_INSETS = { top: 0, bottom: 0, left: 0, right: 0 };

/** Null until the activity's first layout, which modules may be loaded before. */
let metrics = initialWindowMetrics;
const events = new Emitter<{ change: [] }>();

/** Called by `AppWindow`, which follows the window. */
export function setWindowMetrics(measured: Metrics): void {
  metrics = measured;
  events.emit('change');
}

/** Android's edge-to-edge window extends under the navigation bar. The app stays above it. */
export const navigationBarHeight = (insets = metrics?.insets ?? NO_INSETS) =>
  Platform.OS === 'android' ? insets.bottom : 0;

function size(kind: 'window' | 'screen'): Size {
  const dimensions = Dimensions.get(kind);
  const { width, height } = (kind === 'window' && metrics?.frame) || dimensions;
  return { width, height: height - navigationBarHeight(), fontScale: dimensions.fontScale };
}

export const screen: Screen = {
  window: () => size('window'),
  screen: () => size('screen'),
  insets() {
    const insets = metrics?.insets ?? NO_INSETS;
    return { ...insets, bottom: insets.bottom - navigationBarHeight(insets) };
  },
  onChange: (listener) => events.on('change', listener),
};
