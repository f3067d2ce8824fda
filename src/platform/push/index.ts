import * as Notifications from 'expo-notifications';
import { Platform } from 'react-native';
import { appState } from '../appState';
import { outsideCalls } from '../vendors/outsideCalls';
import type { OpenedNotification, Push } from './types';

const note = outsideCalls.of('Push');

const SHOWN = {
  shouldPlaySound: false,
  shouldSetBadge: false,
  shouldShowBanner: true,
  shouldShowList: true,
};

const record = (value: unknown) => (value ?? {}) as Record<string, unknown>;

/** The link's location in the payload differs by platform. */
function deepLinkOf({ request }: Notifications.Notification): string | undefined {
  const { trigger, content } = request;
  const payload = trigger && 'payload' in trigger ? trigger.payload : undefined;
  const link =
    Platform.OS === 'ios'
      ? record(record(record(payload).data).pinpoint).deeplink
      : record(content.data)['pinpoint.deeplink'];
  return typeof link === 'string' ? link : undefined;
}

let hasGivenFirst = false;

export const push: Push = {
  listen(_, onOpened) {
    Notifications.setNotificationHandler({ handleNotification: async () => SHOWN });
    const open = (response: Notifications.NotificationResponse, foreground: boolean) => {
      const opened: OpenedNotification = {
        deepLink: deepLinkOf(response.notification),
        tapped: response.actionIdentifier === Notifications.DEFAULT_ACTION_IDENTIFIER,
        foreground,
        // The library calls the system's completion handler itself.
        finish() {},
      };
      onOpened(opened);
    };
    if (!hasGivenFirst) {
      hasGivenFirst = true;
      const first = Notifications.getLastNotificationResponse();
      if (first) open(first, false);
    }
    const subscription = Notifications.addNotificationResponseReceivedListener((response) =>
      open(response, appState.current() === 'active'),
    );
    return () => subscription.remove();
  },
  register: async (application) => note('register', application),
};
