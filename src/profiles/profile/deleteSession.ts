import type { UploadActions } from '#/app/contexts/UploadManagerContext';
import { ANALYTICS_EVENTS } from '#/core/constants/ANALYTICS_EVENTS';
import type { Analytics } from '#/core/types/Analytics';
import { alerts } from '#/platform/alerts';
import { ChannelLogger } from '#/runtime/logging/log';

const log = new ChannelLogger('Profile');

/** Deletes a local capture once the user confirms. */
export function deleteSession(
  identifier: string,
  uploads: Pick<UploadActions, 'deleteSession'>,
  analytics: Pick<Analytics, 'logEvent'>,
): void {
  const confirm = () => {
    uploads.deleteSession(identifier).catch((error) => log.warn('Failed to delete a capture', error));
    analytics.logEvent(ANALYTICS_EVENTS.DELETE_SESSION, { id: null, state: 'before_upload' });
  };
  alerts.show('Delete Confirmation', 'Are you sure you want to delete?', [
    { text: 'Cancel', style: 'cancel' },
    { text: 'Delete', style: 'destructive', onPress: confirm },
  ]);
}
