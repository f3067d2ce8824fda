import * as Notifications from 'expo-notifications';
import { Platform } from 'react-native';
import { appState } from '../appState';
import { vendorCalls } from '../vendors/vendorCalls';
import type { OpenedNotification, Push } from './types';

const logCall = vendorCalls.logger('Push');

const FOREGROUND_BEHAVIOR = {
  shouldPlaySound: false,
  shouldSetBadge: false,
  shouldShowBanner: true,
  shouldShowList: true,
};

const asObject = (value: unknown) => (value ?? {}) as Record<string, unknown>;

/** The link's location in the payload differs by platform. */
function deepLinkOf({ request }: Notifications.Notification): string | undefined {
  const { trigger, content } = request;
  const payload = trigger && 'payload' in trigger ? trigger.payload : undefined;
  const link =
    Platform.OS === 'ios'
      ? asObject(asObject(asObject(payload).data).pinpoint).deeplink
      : asObject(content.data)['pinpoint.deeplink'];
  return typeof link === 'string' ? link : undefined;
}

let hasDeliveredInitial = false;

export const push: Push = {
  listen(_, onOpened) {
    Notifications.setNotificationHandler({ handleNotification: async () => FOREGROUND_BEHAVIOR });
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
    if (!hasDeliveredInitial) {
      hasDeliveredInitial = true;
      const initial = Notifications.getLastNotificationResponse();
      if (initial) open(initial, false);
    }
    const subscription = Notifications.addNotificationResponseReceivedListener((response) =>
      open(response, appState.current() === 'active'),
    );
    return () => subscription.remove();
  },
  register: async (application) => logCall('register', application),
};
