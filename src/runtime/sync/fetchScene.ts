import { FailedToJoinRoomError } from '../errors/FailedToJoinRoomError';
import { NoSuchKeyError } from '../errors/NoSuchKeyError';
import { log } from '../logging/log';
import type { Scene } from '../scene/Scene';
import type { SceneStore } from './SceneStore';

/** Reads the stored scene of a room. Resolves to false if there is none yet, leaving the scene as it is. */
export async function fetchScene(store: SceneStore, room: string, scene: Scene): Promise<boolean> {
  const start = Date.now();
  try {
    await store.getScene(room, scene);
    log.debug(`Loaded scene from KVS - Room: ${room} in ${Date.now() - start} ms`);
    return true;
  } catch (error) {
    if (!(error instanceof NoSuchKeyError)) {
      throw new FailedToJoinRoomError(`Error fetching scene for room: ${room} - Error: ${error}`);
    }
    log.debug(`Using new scene for Room: ${room} in ${Date.now() - start} ms`);
    return false;
  }
}
