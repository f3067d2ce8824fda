import { Keyboard as Native, Platform } from 'react-native';
import { safeArea } from '../safeArea';
import type { Keyboard } from './types';

export const keyboard: Keyboard = {
  onShow(listener) {
    const subscription = Native.addListener('keyboardDidShow', ({ endCoordinates }) => {
      // Android reports the keyboard's height without the navigation bar, but the edge-to-edge window extends under both.
      const navigationBar = Platform.OS === 'android' ? safeArea.inset('bottom') : 0;
      listener({ endCoordinates: { height: endCoordinates.height + navigationBar } });
    });
    return () => subscription.remove();
  },
  onHide(listener) {
    const subscription = Native.addListener('keyboardDidHide', listener);
    return () => subscription.remove();
  },
  dismiss: () => Native.dismiss(),
  keepOpenProps: {},
};
