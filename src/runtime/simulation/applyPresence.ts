import { log } from '../logging/log';
import { CoordinateSystemComponent } from '../scene/CoordinateSystemComponent';
import { actorOfID, getGlobalID } from '../scene/getGlobalID';
import type { Scene } from '../scene/Scene';
import { TransformComponent } from '../scene/TransformComponent';
import { type ActorNumber, type EntityID, PersistenceType } from '../scene/types';
import type { SceneSync } from './SceneSync';

const COORDINATE_SYSTEM_PARTS = [CoordinateSystemComponent.className, TransformComponent.className];

/**
 * Applies the part of an untrusted batch that is the presence of the given visitors: entities they created themselves,
 * of which only a bare coordinate system may be Scene-persistent. The rest is dropped.
 */
export function applyPresence(sync: SceneSync, scene: Scene, visitors: readonly ActorNumber[]): void {
  sync.retainEntities((id) => {
    // An id from another actor's range would later absorb the entity that its real owner creates under it.
    const actor = actorOfID(id);
    return visitors.includes(actor) && id === getGlobalID(id, actor, false) && isPresence(sync, scene, id);
  });
  try {
    sync.applyToScene(scene);
  } catch (error) {
    // Entities created before the failure must still be flagged, or they would be saved.
    log.warn("Could not apply a visitor's batch", error);
  }
  for (const id of sync.new.keys()) {
    const entity = scene.tryGetEntityByID(id);
    if (!entity) continue;
    entity._isFromVisitor = true;
    entity._owner = actorOfID(id);
  }
}

function isPresence(sync: SceneSync, scene: Scene, id: EntityID): boolean {
  const entity = scene.tryGetEntityByID(id);
  if (entity && !entity._isFromVisitor) return false;
  const added = sync.new.get(id);
  if (!added) return true;
  const persistence = entity?.persistence() ?? added.parseMeta().persistence;
  if (persistence === PersistenceType.None || persistence === PersistenceType.Actor) return true;
  return (
    persistence === PersistenceType.Scene &&
    (entity !== null || added.comp.has(CoordinateSystemComponent.className)) &&
    [...added.comp.keys()].every((className) => COORDINATE_SYSTEM_PARTS.includes(className))
  );
}
