import type { Edit } from '../scene/EditStamps';
import type { Scene } from '../scene/Scene';
import { JsonSerializer } from '../scene/serializer/JsonSerializer';
import { OWNER, WHOLE_ENTITY } from './entityActions';
import { SceneSync } from './SceneSync';
import { type SimMessage, SimMessageCodes } from './SimMessage';

/** Returns the message for a batch, and records the batch as sent. */
export function createSyncMessage(
  sync: SceneSync,
  scene: Scene,
  serializer = new JsonSerializer(),
): SimMessage {
  const stamp = scene._stamps.next();
  serializer.serializeNonPrimitive('sync', sync);
  sync.markSent(scene._stamps, stamp);
  return { code: SimMessageCodes.SYNC, content: serializer.getEncodeObj(), timeSentMs: Date.now(), stamp };
}

/** Returns the message that passes edits on to the other devices with their original stamps, if there are any. */
export function createEditMessages(scene: Scene, edits: readonly Edit[]): SimMessage[] {
  const sync = new SceneSync();
  for (const { id, field, stamp } of edits) {
    const entity = scene.tryGetEntityByID(id);
    const component = entity?.tryGetComponentByName(field);
    if (field === WHOLE_ENTITY) sync.removed.add(id);
    else if (component) sync.addNew(component);
    else if (field !== OWNER) sync.deleted.set(id, [...(sync.deleted.get(id) ?? []), field]);
    else if (entity) sync.owners.set(id, entity.owner() ?? -1);
    const stamps = sync.stamps.get(id) ?? {};
    sync.stamps.set(id, stamps);
    stamps[field] = stamp;
  }
  if (sync.empty()) return [];
  // The receivers may lack the entities too.
  for (const data of sync.new.values()) data.source = null;
  return [createSyncMessage(sync, scene)];
}
