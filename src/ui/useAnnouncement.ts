import { useEffect } from 'react';
import { screenReader } from '#/platform/screenReader';

/** Lets a phone's screen reader read a message aloud when it appears. */
export function useAnnouncement(message: string | false | null | undefined): void {
  useEffect(() => {
    if (message) screenReader.announce(message);
  }, [message]);
}
