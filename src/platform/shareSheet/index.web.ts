import { alerts } from '../alerts';
import { clipboard } from '../clipboard';
import type { ShareContent, ShareResult, ShareSheet } from './types';

/** Most desktop browsers have no share sheet. */
function offerCopy({ url, title, message }: ShareContent): Promise<ShareResult> {
  const parts = [message, url].filter(Boolean);
  return new Promise((resolve, reject) => {
    const copy = () => clipboard.copy(parts.join(' ')).then(() => resolve('shared'), reject);
    alerts.show(title || 'Share', parts.join('\n'), [
      { text: 'Cancel', style: 'cancel', onPress: () => resolve('cancelled') },
      { text: 'Copy', onPress: copy },
    ]);
  });
}

export const shareSheet: ShareSheet = {
  async open(content) {
    if (!navigator.share) return offerCopy(content);
    try {
      await navigator.share({ url: content.url, title: content.title, text: content.message });
      return 'shared';
    } catch (error) {
      const { name } = error as DOMException;
      if (name === 'AbortError') return 'cancelled';
      // The user activation has expired, or the iframe is not allowed to share.
      if (name === 'NotAllowedError') return offerCopy(content);
      throw error;
    }
  },
};
