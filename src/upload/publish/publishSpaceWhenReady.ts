import { messageOf } from '#/core/messageOf';
import { privacyTypes } from '#/data/spaces/privacySettings';
import type { SpaceUpdateResult } from '#/data/spaces/SpaceUpdateContainer';
import { ChannelLogger } from '#/runtime/logging/log';

const log = new ChannelLogger('publishSpaceWhenReady');

/** Makes a space public, so that it appears once its trailer is ready. Resolves to whether that succeeded. */
export async function publishSpaceWhenReady(
  space: { id: string } | undefined,
  updateSpace: SpaceUpdateResult['updateSpace'],
): Promise<boolean> {
  if (!space) return false;
  try {
    await updateSpace({ id: space.id, privacy: privacyTypes.PUBLIC });
    return true;
  } catch (error) {
    log.error('Failed to publish a space', messageOf(error));
    return false;
  }
}
