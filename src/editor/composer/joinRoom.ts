import { messageOf } from '#/core/messageOf';
import {
  DummyMasterAllocator,
  getSynchronizer,
  type NimbrelAPI,
  nonNull,
  RealtimeSynchronizer,
  type Scene,
  type Synchronizer,
  type SynchronizerType,
  SynchronizerTypes,
} from '#/runtime';
import { FailedToJoinRoomError } from '#/runtime/errors/FailedToJoinRoomError';
import { composerLog } from '../composerLog';

export function chooseSynchronizerType({ space, flagsManager }: NimbrelAPI): SynchronizerType {
  const { useQuorvel, masterLayer } = flagsManager.getValues();
  if (!space.roomName) return SynchronizerTypes.None;
  if (!useQuorvel) return SynchronizerTypes.Standalone;
  return masterLayer ? SynchronizerTypes.RealtimeMaster : SynchronizerTypes.RealtimeAutomatic;
}

/** Fills the scene from the space's room. Resolves to the synchronizer, or logs the failure and resolves to null. */
export async function joinRoom(
  type: SynchronizerType,
  api: NimbrelAPI,
  scene: Scene,
): Promise<Synchronizer | null> {
  const { kvs, layerSettings } = api;
  const room = nonNull(api.space.roomName);
  let synchronizer: Synchronizer | null = null;
  try {
    synchronizer = nonNull(getSynchronizer(type, new DummyMasterAllocator(), scene, kvs, layerSettings));
    await synchronizer.setup(room);
    // Otherwise the user would edit an empty scene that is never saved.
    if (synchronizer instanceof RealtimeSynchronizer && !synchronizer.isSetup()) {
      throw new FailedToJoinRoomError(`No scene was received for room ${room}`);
    }
  } catch (error) {
    const prefix =
      error instanceof FailedToJoinRoomError
        ? 'Fatal Error - Failed to Join Scene: '
        : 'Error setting up synchronizer: ';
    composerLog.error(prefix + messageOf(error));
    synchronizer?.destroy();
    return null;
  }
  if (layerSettings.canEdit) synchronizer.allowCheckpoints();
  if (api.flagsManager.getValues().editCopyMode) synchronizer.enableCheckpointing(false);
  return synchronizer;
}
