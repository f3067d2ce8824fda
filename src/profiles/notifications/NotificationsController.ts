import { type ReactNode, useEffect, useMemo, useState } from 'react';
import { messageOf } from '#/core/messageOf';
import type { NotificationStatus } from '#/data/schema';
import type { Notification } from '#/data/types';
import { ChannelLogger } from '#/runtime/logging/log';
import { useStableCallback } from '#/ui/useStableCallback';

const log = new ChannelLogger('Notifications');

export interface ShownNotification {
  notification: Notification;
  /** Whether it was unread when it first reached this screen. */
  isUnread: boolean;
}

interface Props {
  notifications: readonly Notification[];
  /** Marks all of the user's notifications read, not only the loaded ones. */
  clearAllNotifications: boolean;
  setNotificationsRead(ids?: string[]): Promise<unknown>;
  children(shown: ShownNotification[]): ReactNode;
}

/** Marks notifications read as they arrive, while they keep their unread dot until the screen closes. */
export function NotificationsController({
  notifications,
  clearAllNotifications,
  ...props
}: Props): ReactNode {
  const [sentIDs] = useState(() => new Set<string>());
  const [firstStatus] = useState(() => new Map<string, NotificationStatus>());
  const setRead = useStableCallback(props.setNotificationsRead);

  useEffect(() => {
    const ids = notifications
      .filter(({ id, status }) => status === 'UNREAD' && !sentIDs.has(id))
      .map(({ id }) => id);
    if (ids.length === 0) return;
    if (!clearAllNotifications) for (const id of ids) sentIDs.add(id);
    setRead(clearAllNotifications ? undefined : ids).catch((error) =>
      log.warn('Failed to mark notifications read', messageOf(error)),
    );
  }, [notifications, clearAllNotifications, sentIDs, setRead]);

  const shown = useMemo(
    () =>
      notifications.map((notification) => {
        const { id, status } = notification;
        if (!firstStatus.has(id)) firstStatus.set(id, status);
        return { notification, isUnread: firstStatus.get(id) !== 'READ' };
      }),
    [notifications, firstStatus],
  );
  return props.children(shown);
}
