import { useEffect, useMemo, useState } from 'react';
import { store } from '#/platform/store';
import type { Store } from '#/platform/store/types';
import { ChannelLogger } from '#/runtime/logging/log';
import { useStableCallback } from '#/ui/useStableCallback';
import { formatDate, minuteOf } from './announcementDates';

const log = new ChannelLogger('Announcements');

/** Earlier versions kept the mark on the device. It is only read now. */
export const ANNOUNCEMENTS_SEEN_DATE_KEY = 'ANNOUNCEMENTS_SEEN';

export interface Announcement {
  id: unknown;
  date: string;
  title?: string;
  content?: string;
  url?: string;
}

export interface SeenAnnouncements {
  /** Oldest first. */
  unseenAnnouncements: readonly Announcement[];
  markSeen(id: Announcement['id']): void;
}

interface Options {
  disabled?: boolean;
  storage?: Pick<Store, 'get'>;
  allAnnouncements: readonly Announcement[];
  updateUser(input: { announcementAcknowledgedDate: string }): Promise<unknown>;
  lastAcknowledgedDate?: string | null;
}

/** Undated announcements go last: acknowledging one marks everything up to now as seen. */
const sortKey = ({ date }: Announcement) =>
  Number.isNaN(minuteOf(date)) ? Number.MAX_SAFE_INTEGER : minuteOf(date);

function unseenSince(mark: string | undefined, all: readonly Announcement[]): Announcement[] {
  return all
    .filter(({ date }) => !mark || minuteOf(date) > minuteOf(mark))
    .sort((a, b) => sortKey(a) - sortKey(b));
}

/** Tracks which announcements the user has not acknowledged, by one date in the user's record. */
export function useSeenAnnouncements(options: Options): SeenAnnouncements {
  const { disabled, storage = store, allAnnouncements, updateUser, lastAcknowledgedDate } = options;
  const [unseenAnnouncements, setUnseen] = useState<readonly Announcement[]>([]);

  useEffect(() => {
    if (disabled) return;
    let isCurrent = true;
    const readMark = async () => lastAcknowledgedDate || storage.get(ANNOUNCEMENTS_SEEN_DATE_KEY);
    readMark()
      .catch((error) => void log.info(`Error getting seen announcements: ${error}`))
      .then((mark) => isCurrent && setUnseen(unseenSince(mark, allAnnouncements)));
    return () => {
      isCurrent = false;
    };
  }, [disabled, storage, allAnnouncements, lastAcknowledgedDate]);

  const markSeen = useStableCallback((id: Announcement['id']) => {
    // Unseen ones first: with a reused id, the old announcement's date would never dismiss the new one.
    const announcement = [...unseenAnnouncements, ...allAnnouncements].find(
      (candidate) => candidate.id === id,
    );
    if (!announcement) return;
    const date = Number.isNaN(minuteOf(announcement.date)) ? new Date().toISOString() : announcement.date;
    try {
      // If the request fails, the card stays and can be acknowledged again.
      updateUser({ announcementAcknowledgedDate: formatDate(date) }).catch(() => {});
    } catch (error) {
      log.warn(`Error updating announcement acknowledged date: ${error}`);
    }
  });

  return useMemo(() => ({ unseenAnnouncements, markSeen }), [unseenAnnouncements, markSeen]);
}
