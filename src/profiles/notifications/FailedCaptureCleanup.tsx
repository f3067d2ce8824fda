import { useContext, useEffect } from 'react';
import { UploadManagerContext } from '#/app/contexts/UploadManagerContext';
import type { Notification } from '#/data/types';
import { ChannelLogger } from '#/runtime/logging/log';

const log = new ChannelLogger('Notifications');

/** Deletes the finished session of a capture that failed to process, which the profile would list as processing. */
export function FailedCaptureCleanup({ notifications }: { notifications: readonly Notification[] }) {
  const { sessions, deleteSession } = useContext(UploadManagerContext);
  const hasFailed = (sessionID: string) =>
    notifications.some(
      ({ topic, item }) =>
        topic === 'SPACE_FAILED' && item?.__typename === 'Space' && item.sessionID === sessionID,
    );
  const identifier = sessions.find(
    ({ state, spaceCreationState: { sessionID } }) =>
      state === 'FINISHED' && sessionID && hasFailed(sessionID),
  )?.identifier;

  useEffect(() => {
    if (!identifier) return;
    deleteSession(identifier).catch(() => log.warn(`deleteSession #${identifier} from uploadContext failed`));
  }, [identifier, deleteSession]);
  return null;
}
