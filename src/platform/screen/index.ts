import { Dimensions, StatusBar } from 'react-native';
import type { Screen } from './types';

export const screen: Screen = {
  window: () => Dimensions.get('window'),
  screen: () => Dimensions.get('screen'),
  onChange(listener) {
    const subscription = Dimensions.addEventListener('change', listener);
    return () => subscription.remove();
  },
  statusBarHeight: StatusBar.currentHeight ?? 0,
};
