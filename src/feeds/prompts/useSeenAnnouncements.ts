import { useEffect, useMemo, useState } from 'react';
import { store } from '#/platform/store';
import type { Store } from '#/platform/store/types';
import { ChannelLogger } from '#/runtime/logging/log';
import { useStableCallback } from '#/ui/useStableCallback';
import { formatDate, minuteOf } from './announcementDates';

const log = new ChannelLogger('Announcements');

const RETRY_MS = 10_000;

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

export const isAfter = (date: string, mark: string | null | undefined) =>
  !mark || minuteOf(date) > minuteOf(mark);

/** Tracks which announcements the user has not acknowledged, by one date in the user's record. */
export function useSeenAnnouncements(options: Options): SeenAnnouncements {
  const { disabled, storage = store, allAnnouncements, lastAcknowledgedDate } = options;
  const [storedUnseen, setStoredUnseen] = useState<readonly Announcement[]>([]);
  /** The mark of this run. It is ahead of the user's record until that has been updated. */
  const [mark, setMark] = useState<string>();

  useEffect(() => {
    if (disabled) return;
    let isCurrent = true;
    const readMark = async () => lastAcknowledgedDate || storage.get(ANNOUNCEMENTS_SEEN_DATE_KEY);
    readMark()
      .catch((error) => void log.info(`Error getting seen announcements: ${error}`))
      .then((stored) => {
        if (!isCurrent) return;
        const unseen = allAnnouncements.filter(({ date }) => isAfter(date, stored || undefined));
        setStoredUnseen(unseen.sort((a, b) => sortKey(a) - sortKey(b)));
      });
    return () => {
      isCurrent = false;
    };
  }, [disabled, storage, allAnnouncements, lastAcknowledgedDate]);

  const updateUser = useStableCallback(options.updateUser);
  useEffect(() => {
    if (!mark || !isAfter(mark, lastAcknowledgedDate)) return;
    let timer: ReturnType<typeof setTimeout>;
    let isCurrent = true;
    const send = () => {
      updateUser({ announcementAcknowledgedDate: mark }).catch((error) => {
        log.warn(`Error updating announcement acknowledged date: ${error}`);
        if (isCurrent) timer = setTimeout(send, RETRY_MS);
      });
    };
    send();
    return () => {
      isCurrent = false;
      clearTimeout(timer);
    };
  }, [mark, lastAcknowledgedDate, updateUser]);

  const unseenAnnouncements = useMemo(
    () => (disabled ? [] : storedUnseen.filter(({ date }) => isAfter(date, mark))),
    [disabled, storedUnseen, mark],
  );
  const markSeen = useStableCallback((id: Announcement['id']) => {
    // Unseen ones first: with a reused id, the old announcement's date would never dismiss the new one.
    const announcement = [...unseenAnnouncements, ...allAnnouncements].find(
      (candidate) => candidate.id === id,
    );
    if (!announcement) return;
    const isDated = !Number.isNaN(minuteOf(announcement.date));
    setMark(formatDate(isDated ? announcement.date : new Date().toISOString()));
  });

  return useMemo(() => ({ unseenAnnouncements, markSeen }), [unseenAnnouncements, markSeen]);
}
