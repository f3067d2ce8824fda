/*
 * Hands the unread count to a render function, reading it through a query hook and querying again
 * when the app returns to the foreground.
 */
import type { ReactNode } from 'react';
import { AppStateTrigger } from '#/core/device/AppStateTrigger';
import { useGraphQLClient } from '#/data/client/GraphQLClientContext';
import {
  UnreadNotificationCountQueryAndVars,
  useNotificationCount,
} from '#/data/notifications/notificationContainers';
import { ChannelLogger } from '#/runtime/logging/log';

const log = new ChannelLogger('Feed');

/** The number of unread notifications, refreshed whenever the app returns from the background. */
export function NotificationCountWithAppState({
  children,
}: {
  children: (unread: { count: number }) => ReactNode;
}) {
  const client = useGraphQLClient();
  const { count } = useNotificationCount({
    variables: UnreadNotificationCountQueryAndVars.variables,
    fetchPolicy: 'cache-and-network',
  });
  // The result is not used here: the query matches the hook's, so a new count can reach it through
  // the client's cache. A failure is only logged.
  const refresh = () =>
    client
      .query({ ...UnreadNotificationCountQueryAndVars, fetchPolicy: 'network-only' })
      .catch((error) => log.warn('Failed to refresh the unread count', error));
  return <AppStateTrigger onUnbackground={refresh}>{children({ count })}</AppStateTrigger>;
}
