import { NetworkStatus } from '@apollo/client';
import type { ReactNode } from 'react';
import { editing } from '../client/records';
import { useChange } from '../client/useChange';
import { useWatchedQuery, type WatchOptions } from '../client/useWatchedQuery';
import {
  NotificationCount,
  NotificationSetRead,
  Notifications,
  type NotificationsVariables,
} from '../documents/notifications';
import { afterInFilters, hasNextPage, lastCursor, nodesOf } from '../lists/connections';
import type { Notification } from '../types';

/** Names the unread count, which the badge shows and reading lowers. */
export const UnreadNotificationCountQueryAndVars = {
  query: NotificationCount,
  variables: { filters: { read: false } },
};

interface ListProps extends Pick<WatchOptions<NotificationsVariables>, 'fetchPolicy'> {
  variables?: NotificationsVariables;
  children: (args: {
    error: Error | undefined;
    loading: boolean;
    fetchingMore: boolean;
    notifications: Notification[];
    refetch: () => Promise<void>;
    fetchMore: () => Promise<void>;
  }) => ReactNode;
}

export function NotificationsContainer({ variables = {}, fetchPolicy, children }: ListProps): ReactNode {
  const { data, error, networkStatus, refetch, ...watched } = useWatchedQuery(Notifications, {
    variables,
    fetchPolicy,
    notifyOnNetworkStatusChange: false,
  });
  const loading = networkStatus === NetworkStatus.loading;
  return children({
    error,
    loading,
    fetchingMore: networkStatus === NetworkStatus.fetchMore,
    notifications: nodesOf(data?.getNotifications),
    refetch,
    fetchMore: async () => {
      if (loading || watched.isFetchingPage()) return;
      const held = watched.readHeld()?.getNotifications;
      if (hasNextPage(held)) await watched.fetchPage(afterInFilters(lastCursor(held), variables));
    },
  });
}

interface CountProps extends Pick<WatchOptions<NotificationsVariables>, 'fetchPolicy'> {
  variables?: NotificationsVariables;
  children: (args: { error: Error | undefined; loading: boolean; count: number }) => ReactNode;
}

export function NotificationCountContainer({ variables, fetchPolicy, children }: CountProps): ReactNode {
  const { data, error, loading } = useWatchedQuery(NotificationCount, { variables, fetchPolicy });
  return children({ error, loading, count: data?.getNotifications?.totalCount ?? 0 });
}

interface SetReadProps {
  children: (args: {
    error: Error | undefined;
    loading: boolean;
    /** Without ids it means all that are unread. */
    setRead: (ids?: string[]) => Promise<void>;
  }) => ReactNode;
}

export function NotificationsSetReadContainer({ children }: SetReadProps): ReactNode {
  const { send, error, loading } = useChange(NotificationSetRead);
  return children({
    error,
    loading,
    setRead: async (ids) => {
      await send({
        variables: { filters: { ids } },
        // The client has written the notifications themselves by now.
        update: editing<{ setNotificationsRead: Notification[] | null }>(
          (cache, { setNotificationsRead }) => {
            const held =
              cache.readQuery(UnreadNotificationCountQueryAndVars)?.getNotifications?.totalCount ?? 0;
            const totalCount = Math.max(0, held - (setNotificationsRead?.length ?? 0));
            cache.writeQuery({
              ...UnreadNotificationCountQueryAndVars,
              data: { getNotifications: { __typename: 'NotificationConnection', totalCount } },
            });
          },
        ),
      });
    },
  });
}
