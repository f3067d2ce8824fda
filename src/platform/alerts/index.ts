import { Alert } from 'react-native';
import type { Alerts } from './types';

export const alerts: Alerts = {
  show: (title, text, buttons) => Alert.alert(title, text, buttons, { cancelable: true }),
};
