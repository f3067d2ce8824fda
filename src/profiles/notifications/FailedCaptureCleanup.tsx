import { useContext, useEffect } from 'react';
import { UploadManagerContext } from '#/app/contexts/UploadManagerContext';
import type { Notification } from '#/data/types';
import { ChannelLogger } from '#/runtime/logging/log';
import { findFailedSession } from '../profile/sessionMatchers';

const log = new ChannelLogger('Notifications');

/** Deletes the finished session of a capture that failed to process, which the profile would list as processing. */
export function FailedCaptureCleanup({ notifications }: { notifications: readonly Notification[] }) {
  const { sessions, deleteSession } = useContext(UploadManagerContext);
  const identifier = findFailedSession(sessions, notifications)?.identifier;

  useEffect(() => {
    if (!identifier) return;
    deleteSession(identifier).catch(() => log.warn(`deleteSession #${identifier} from uploadContext failed`));
  }, [identifier, deleteSession]);
  return null;
}
