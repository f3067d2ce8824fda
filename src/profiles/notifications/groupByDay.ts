import type { ShownNotification } from './NotificationsController';

export type NotificationGroups = Record<'Today' | 'Yesterday' | 'Earlier', ShownNotification[]>;

/** Groups notifications by the local calendar. `today` is the current day's `toDateString()`. */
export function groupByDay(notifications: readonly ShownNotification[], today: string): NotificationGroups {
  const dayBefore = new Date(today);
  dayBefore.setDate(dayBefore.getDate() - 1);
  const yesterday = dayBefore.toDateString();
  const groups: NotificationGroups = { Today: [], Yesterday: [], Earlier: [] };
  for (const shown of notifications) {
    const day = new Date(shown.notification.createdAt).toDateString();
    groups[day === today ? 'Today' : day === yesterday ? 'Yesterday' : 'Earlier'].push(shown);
  }
  return groups;
}
