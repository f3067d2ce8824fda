import { NetworkStatus } from '@apollo/client';
import type { ReactNode } from 'react';
import { cacheUpdater } from '../client/records';
import { isRefusal, useRepeatedRead } from '../client/useRepeatedRead';
import { useTypedMutation } from '../client/useTypedMutation';
import { useWatchedQuery, type WatchOptions } from '../client/useWatchedQuery';
import { containerOf } from '../containerOf';
import {
  NotificationCount,
  NotificationSetRead,
  Notifications,
  type NotificationsVariables,
} from '../documents/notifications';
import { hasNextPage, lastCursor, nodesOf, withFilterCursor } from '../lists/connections';
import type { Notification } from '../types';

/** The unread count query, shown by the badge and updated when notifications are read. */
export const UnreadNotificationCountQueryAndVars = {
  query: NotificationCount,
  variables: { filters: { read: false } },
};

interface ListOptions extends Pick<WatchOptions<NotificationsVariables>, 'fetchPolicy' | 'context'> {
  variables?: NotificationsVariables;
}

interface NotificationList {
  error: Error | undefined;
  loading: boolean;
  fetchingMore: boolean;
  pageError: Error | undefined;
  notifications: Notification[];
  refetch: () => Promise<void>;
  fetchMore: () => Promise<void>;
}

export function useNotifications({ variables = {}, ...options }: ListOptions): NotificationList {
  const { data, error, networkStatus, refetch, pageError, fetchPage } = useWatchedQuery(Notifications, {
    variables,
    ...options,
  });
  const loading = networkStatus === NetworkStatus.loading || networkStatus === NetworkStatus.refetch;
  return {
    error,
    loading,
    fetchingMore: networkStatus === NetworkStatus.fetchMore,
    pageError,
    notifications: nodesOf(data?.getNotifications),
    refetch,
    fetchMore: async () => {
      if (loading) return;
      await fetchPage(({ getNotifications: cached }) =>
        hasNextPage(cached) ? withFilterCursor(lastCursor(cached), variables) : undefined,
      );
    },
  };
}

export const NotificationsContainer = containerOf(useNotifications);

interface CountOptions extends Pick<WatchOptions<NotificationsVariables>, 'fetchPolicy'> {
  variables?: NotificationsVariables;
}

interface CountResult {
  error: Error | undefined;
  loading: boolean;
  count: number;
}

export function useNotificationCount({ variables, fetchPolicy }: CountOptions): CountResult {
  const { data, error, loading } = useWatchedQuery(NotificationCount, { variables, fetchPolicy });
  useRepeatedRead(NotificationCount, variables ?? {}, { skip: !error || isRefusal(error) });
  return { error, loading, count: data?.getNotifications?.totalCount ?? 0 };
}

export const NotificationCountContainer = containerOf(useNotificationCount);

interface SetReadProps {
  children: (args: {
    error: Error | undefined;
    loading: boolean;
    /** Without ids, marks all unread notifications as read. */
    setRead: (ids?: string[]) => Promise<void>;
  }) => ReactNode;
}

export function NotificationsSetReadContainer({ children }: SetReadProps): ReactNode {
  const { send, error, loading } = useTypedMutation(NotificationSetRead);
  return children({
    error,
    loading,
    setRead: async (ids) => {
      await send({
        variables: { filters: { ids } },
        // Apollo has already written the notifications themselves.
        update: cacheUpdater<{ setNotificationsRead: Notification[] | null }>(
          (cache, { setNotificationsRead }) => {
            const cached =
              cache.readQuery(UnreadNotificationCountQueryAndVars)?.getNotifications?.totalCount ?? 0;
            const totalCount = Math.max(0, cached - (setNotificationsRead?.length ?? 0));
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
