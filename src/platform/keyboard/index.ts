import { Keyboard as Native } from 'react-native';
import type { Keyboard } from './types';

export const keyboard: Keyboard = {
  onShow(listener) {
    const subscription = Native.addListener('keyboardDidShow', listener);
    return () => subscription.remove();
  },
  onHide(listener) {
    const subscription = Native.addListener('keyboardDidHide', listener);
    return () => subscription.remove();
  },
  dismiss: () => Native.dismiss(),
  staysOpen: {},
};
