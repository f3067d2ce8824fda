/*
 * Handles a finished load in one effect: it ends the loading state, marks the unread notifications
 * and navigates. The callbacks are read through a ref, so only a new `notifications` array runs
 * the effect again, and the parent has to keep that array stable between renders.
 */
import { useEffect } from 'react';
import type { ScreenDescriptor } from '#/core/types/ScreenDescriptor';
import type { Notification } from '#/data/types';
import { useLatest } from '#/platform/hooks/useLatest';
import { ChannelLogger } from '#/runtime/logging/log';
import { popularFeed } from './popularFeed';
import { resolveScreen } from './resolveScreen';

const log = new ChannelLogger('Links');

interface Props {
  onRedirect(): void;
  navigateToScreen(screen: ScreenDescriptor | undefined): void;
  notifications: Notification[];
  setNotificationsRead(ids: string[]): Promise<void>;
}

/** Opens a notification's target and marks it read. Renders nothing. */
export function NotificationRedirectHandler({ notifications, ...props }: Props) {
  const latest = useLatest(props);

  useEffect(() => {
    const { onRedirect, navigateToScreen, setNotificationsRead } = latest.current;
    onRedirect();
    const unread = notifications.filter(({ status }) => status === 'UNREAD').map(({ id }) => id);
    if (unread.length) {
      // Not awaited, so navigation neither waits for the request nor depends on its success.
      setNotificationsRead(unread).catch((error) => log.warn('Could not mark notifications read', error));
    }
    const [first] = notifications;
    // Only the first notification decides the screen, though every unread one is marked.
    // `resolveScreen` may return undefined, which is passed on; the popular feed is for an empty
    // list.
    if (first) navigateToScreen(resolveScreen(first));
    else {
      log.error('No notification found to open following a deeplink.');
      navigateToScreen(popularFeed);
    }
  }, [notifications]);

  return null;
}
