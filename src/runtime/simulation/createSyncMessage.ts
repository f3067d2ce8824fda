import type { Edit } from '../scene/EditStamps';
import type { Scene } from '../scene/Scene';
import { JsonSerializer } from '../scene/serializer/JsonSerializer';
import type { EntityID } from '../scene/types';
import { OWNER, WHOLE_ENTITY } from './entityActions';
import { SceneSync } from './SceneSync';
import { type SimMessage, SimMessageCodes } from './SimMessage';

/** Returns the message for a batch, and records the batch as sent. */
export function createSyncMessage(
  sync: SceneSync,
  scene: Scene,
  serializer = new JsonSerializer(),
  stamp = scene._stamps.next(),
): SimMessage {
  serializer.serializeNonPrimitive('sync', sync);
  sync.markSent(scene._stamps, stamp);
  return { code: SimMessageCodes.SYNC, content: serializer.getEncodeObj(), timeSentMs: Date.now(), stamp };
}

/**
 * Returns the message that passes edits on to the other devices with their original stamps, if there are any. It
 * contains the edited entities as a whole, because the receivers may lack them.
 */
export function createEditMessages(scene: Scene, edits: readonly Edit[]): SimMessage[] {
  const sync = new SceneSync();
  const recordStamp = (id: EntityID, field: string, stamp = scene._stamps.get(id, field)) => {
    sync.stamps.set(id, { ...sync.stamps.get(id), [field]: stamp });
  };
  for (const { id, field, stamp } of edits) {
    const entity = scene.tryGetEntityByID(id);
    if (field === WHOLE_ENTITY) {
      sync.removed.add(id);
      recordStamp(id, field, stamp);
    } else if (entity) {
      if (!sync.new.has(id)) {
        for (const component of Object.values(entity.components())) {
          if (!component.isSynchronized()) continue;
          sync.addNew(component);
          recordStamp(id, component.className);
        }
      }
      recordStamp(id, field);
      // Devices that lacked the entity have skipped the change of its owner, too.
      if (field === OWNER || scene._stamps.get(id, OWNER) > 0) {
        sync.owners.set(id, entity.owner() ?? -1);
        recordStamp(id, OWNER);
      }
      if (field !== OWNER && !entity.tryGetComponentByName(field))
        sync.deleted.set(id, [...(sync.deleted.get(id) ?? []), field]);
    }
  }
  if (sync.empty()) return [];
  for (const data of sync.new.values()) data.source = null;
  return [createSyncMessage(sync, scene)];
}
