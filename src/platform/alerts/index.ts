import { Alert } from 'react-native';
import type { Alerts } from './types';

export const alerts: Alerts = {
  show(title, text, buttons) {
    // Android reports a press outside as a dismissal.
    const onDismiss = buttons?.find(({ style }) => style === 'cancel')?.onPress;
    Alert.alert(title, text, buttons, { cancelable: true, onDismiss });
  },
  cancelAll() {},
};
