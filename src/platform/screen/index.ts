import { Dimensions, Platform, StatusBar } from 'react-native';
import { initialWindowMetrics } from 'react-native-safe-area-context';
import type { Screen, Size } from './types';

// Android's edge-to-edge window extends under the navigation bar.
const navigationBarHeight = Platform.OS === 'android' ? (initialWindowMetrics?.insets.bottom ?? 0) : 0;

function size(kind: 'window' | 'screen'): Size {
  const { width, height, fontScale } = Dimensions.get(kind);
  return { width, height: height - navigationBarHeight, fontScale };
}

export const screen: Screen = {
  window: () => size('window'),
  screen: () => size('screen'),
  onChange(listener) {
    const subscription = Dimensions.addEventListener('change', listener);
    return () => subscription.remove();
  },
  statusBarHeight: StatusBar.currentHeight ?? 0,
  navigationBarHeight,
};
