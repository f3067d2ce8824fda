import type { NotificationFilters } from '../schema';
import type { Connection, Notification as NotificationRecord } from '../types';
import { Notification } from './fragments';
import { gql } from './gql';

export interface NotificationsResponse {
  getNotifications: Connection<NotificationRecord> | null;
}

export type NotificationsVariables = { filters?: NotificationFilters };

export const Notifications = gql<NotificationsResponse, NotificationsVariables>(
  `
  query Notifications($filters: NotificationFilters) {
    getNotifications(filters: $filters) {
      edges { cursor node { ...Notification } } pageInfo { hasPreviousPage hasNextPage } totalCount
    }
  }`,
  Notification,
);

export const NotificationCount = gql<
  { getNotifications: { __typename?: string; totalCount: number } | null },
  NotificationsVariables
>(`
  query NotificationCount($filters: NotificationFilters) { getNotifications(filters: $filters) { totalCount } }
`);

export const NotificationSetRead = gql<
  { setNotificationsRead: NotificationRecord[] | null },
  { filters: NotificationFilters }
>(
  `
  mutation NotificationsSetRead($filters: NotificationFilters!) {
    setNotificationsRead(filters: $filters) { ...Notification }
  }`,
  Notification,
);
