import { Keyboard as Native } from 'react-native';
import type { Keyboard } from './types';

export const keyboard: Keyboard = {
  onShow(listener) {
    // Android reports the height above the navigation bar, which is the part that covers the app.
    const subscription = Native.addListener('keyboardDidShow', listener);
    return () => subscription.remove();
  },
  onHide(listener) {
    const subscription = Native.addListener('keyboardDidHide', listener);
    return () => subscription.remove();
  },
  dismiss: () => Native.dismiss(),
  keepOpenProps: {},
};
