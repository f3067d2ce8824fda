import { Keyboard as Native, Platform } from 'react-native';
import type { Keyboard } from './types';

// iOS announces the keyboard before it slides, so that there is room in time. Android only reports it afterwards.
const [SHOW, HIDE] =
  Platform.OS === 'ios'
    ? (['keyboardWillShow', 'keyboardWillHide'] as const)
    : (['keyboardDidShow', 'keyboardDidHide'] as const);

export const keyboard: Keyboard = {
  onShow(listener) {
    // Android reports the height above the navigation bar, which is the part that covers the app.
    const subscription = Native.addListener(SHOW, listener);
    return () => subscription.remove();
  },
  onHide(listener) {
    const subscription = Native.addListener(HIDE, listener);
    return () => subscription.remove();
  },
  dismiss: () => Native.dismiss(),
  keepOpenProps: {},
};
