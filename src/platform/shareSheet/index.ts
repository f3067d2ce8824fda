import { Platform, Share } from 'react-native';
import type { ShareSheet } from './types';

export const shareSheet: ShareSheet = {
  async open({ url, title, subject, message = '' }) {
    // Android ignores `url`.
    const content =
      Platform.OS === 'android'
        ? { title, message: [message, url].filter(Boolean).join(' ') }
        : { title, message, url };
    const { action } = await Share.share(content, { subject, dialogTitle: title });
    return action === Share.dismissedAction ? 'cancelled' : 'shared';
  },
};
