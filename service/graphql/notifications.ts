import type { NotificationFilters } from '#/data/schema';
import type { NotificationRow } from '../store/rows';
import type { Resolvers } from './Context';
import { findItem } from './social';

function conditions({ ids, read }: NotificationFilters) {
  const status = typeof read === 'boolean' ? ' AND n.status = :status' : '';
  return {
    where: `n.toID = :viewer${status}${ids ? ' AND n.id IN (SELECT value FROM json_each(:ids))' : ''}`,
    params: { ids: JSON.stringify(ids ?? []), status: read ? 'READ' : 'UNREAD' },
  };
}

export const notificationResolvers: Resolvers = {
  Query: {
    getNotifications(_: unknown, { filters }: { filters?: NotificationFilters | null }, context) {
      const { where, params } = conditions(filters ?? {});
      return context.list<NotificationRow>(
        {
          columns: 'n.*',
          from: `notifications n WHERE ${where}`,
          params,
          order: 'n.createdAt',
          id: 'n.id',
          newestFirst: true,
        },
        filters ?? {},
      );
    },
  },

  Mutation: {
    setNotificationsRead(_: unknown, { filters }: { filters: NotificationFilters }, context) {
      const viewer = context.requireViewer();
      const { where, params } = conditions(filters.ids ? { ids: filters.ids } : { read: false });
      const read = context.store.all<NotificationRow>(
        `SELECT * FROM notifications n WHERE ${where} ORDER BY n.createdAt DESC`,
        { ...params, viewer },
      );
      context.store.run(`UPDATE notifications AS n SET status = 'READ' WHERE ${where}`, {
        ...params,
        viewer,
      });
      return read.map((notification) => ({ ...notification, status: 'READ' }));
    },
  },

  Notification: {
    from: ({ fromID }: NotificationRow, _, context) => context.user(fromID),
    to: ({ toID }: NotificationRow, _, context) => context.user(toID),
    item: ({ itemType, itemID }: NotificationRow, _, context) => findItem(context, itemType, itemID),
  },
};
