import { listenToEvents } from '../events/listenToEvents';
import { vendorCalls } from '../vendors/vendorCalls';
import { showBanner } from './banner';
import type { Push } from './types';

const logCall = vendorCalls.logger('Push');

interface Message {
  title: string;
  body: string;
  data?: Record<string, string>;
}

/** Shows a system notification if the page is hidden and permission is granted, and a banner otherwise. */
function show({ title, body }: Message, onTap: () => void): void {
  if (!document.hidden || globalThis.Notification?.permission !== 'granted') {
    showBanner(title, body, onTap);
    return;
  }
  const notification = new Notification(title, { body });
  notification.onclick = () => {
    window.focus();
    notification.close();
    onTap();
  };
}

export const push: Push = {
  listen({ url }, onOpened) {
    return listenToEvents(url, {
      onData(json) {
        const message: Message = JSON.parse(json);
        show(message, () =>
          onOpened({
            deepLink: message.data?.['pinpoint.deeplink'],
            tapped: true,
            foreground: true,
            finish() {},
          }),
        );
      },
    });
  },
  register: async (application) => logCall('register', application),
};
