import { Matrix4 } from 'three';
import type { Component } from '../scene/Component';
import { type Edit, EditStamps, fieldsIn, stampIn } from '../scene/EditStamps';
import type { Entity } from '../scene/Entity';
import type { Scene } from '../scene/Scene';
import { JsonSerializer } from '../scene/serializer/JsonSerializer';
import { TransformComponent } from '../scene/TransformComponent';
import { type EntityID, PersistenceType } from '../scene/types';
import { OWNER, WHOLE_ENTITY } from '../simulation/entityActions';
import { applyComponent, ComponentData } from '../simulation/SceneSync';
import type { SceneCopy } from './SceneCopy';

interface Differences {
  /** The edits that the scene lacked, and now has. */
  taken: Edit[];
  /** The edits that the copy lacks. */
  lacking: Edit[];
}

/**
 * Merges a copy of the scene into this device's. Of two writes to a component the later one wins. Entities and
 * components keep their identity, and equal ones are not touched. Pending local changes must have been sent.
 *
 * @param isBinding The scene becomes equal to the copy, whichever writes were later.
 */
export function mergeCopy(scene: Scene, copy: SceneCopy, isBinding = false): Differences {
  const differences: Differences = { taken: [], lacking: [] };
  if (isBinding) scene._stamps = new EditStamps();
  mergeDeletions(scene, copy, differences);
  for (const [id, entity] of copy.entities) {
    if (scene._stamps.deleted.has(id)) {
      recordPose(scene, id, copy);
      continue;
    }
    const existing = scene.tryGetEntityByID(id);
    if (existing) mergeEntity(existing, entity, copy, differences, isBinding);
    else adopt(scene, id, entity, copy, differences);
  }
  scene.forEachEntity((entity) => {
    const id = entity.id();
    if (copy.entities.has(id) || entity.persistence() !== PersistenceType.Scene || entity._isFromVisitor)
      return;
    const fields = scene._stamps.fieldsOf(id);
    for (const [field, stamp] of fields) differences.lacking.push({ id, field, stamp });
    // It was stored before edits were recorded, so the copy had it once.
    if (fields.size === 0 && entity._isShared) entity.removeHere();
  });
  scene._detachFromRemoved();
  // What the copy lacks may only not have been saved yet.
  if (isBinding) scene._lastPoses.clear();
  // These are not edits of this device.
  scene.delta()._forgetLocalDeletions();
  return differences;
}

function mergeDeletions(scene: Scene, { stamps }: SceneCopy, { taken, lacking }: Differences): void {
  const { deleted } = scene._stamps;
  for (const [id, stamp] of deleted) {
    if (!stamps?.deleted.has(id)) lacking.push({ id, field: WHOLE_ENTITY, stamp });
  }
  for (const [id, stamp] of stamps?.deleted ?? []) {
    if (deleted.has(id)) continue;
    taken.push({ id, field: WHOLE_ENTITY, stamp });
    scene.tryGetEntityByID(id)?.removeHere();
    scene._stamps.delete(id, scene._stamps.receive(stamp));
  }
}

/** Records where a deleted entity stood, in case this device never had it but gets something that is attached to it. */
function recordPose(scene: Scene, id: EntityID, { entities }: SceneCopy): void {
  if (scene._lastPoses.has(id)) return;
  const [pose, local] = [new Matrix4(), new Matrix4()];
  const visited = new Set<EntityID>();
  // Two devices can make two entities each other's parent.
  for (let next: EntityID | null = id; next !== null && !visited.has(next); ) {
    const transform: TransformComponent | null = entities.get(next)?.tryGet(TransformComponent) ?? null;
    if (!transform) return;
    visited.add(next);
    pose.premultiply(transform.getLocalMatrix(local));
    next = transform.state().parent;
  }
  scene._lastPoses.set(id, pose);
}

function adopt(
  scene: Scene,
  id: EntityID,
  entity: Entity,
  { stamps }: SceneCopy,
  { taken }: Differences,
): void {
  scene._adoptEntity(id, entity);
  entity.forEachComponent((component) => {
    component._localChanges = 0;
  });
  scene._stamps.adopt(id, entity, stamps);
  // Any edit passes on the whole entity.
  taken.push({ id, field: OWNER, stamp: scene._stamps.get(id, OWNER) });
}

function mergeEntity(
  entity: Entity,
  theirs: Entity,
  copy: SceneCopy,
  { taken, lacking }: Differences,
  isBinding: boolean,
): void {
  const id = entity.id();
  const { _stamps: stamps } = entity.scene();
  if (isBinding) {
    entity._owner = theirs.owner();
    entity.forEachComponent((component) => {
      if (component.isSynchronized() && !theirs.tryGetComponentByName(component.className))
        component.detach();
    });
  }
  for (const [field, stamp] of stamps.fieldsOf(id)) {
    if (stamp > stampIn(copy.stamps, theirs, id, field)) lacking.push({ id, field, stamp });
  }
  for (const field of fieldsIn(copy.stamps, theirs, id)) {
    const stamp = stampIn(copy.stamps, theirs, id, field);
    const component = theirs.tryGetComponentByName(field);
    const isNewer = stamp > stamps.get(id, field);
    if (!isNewer && !isUnrecordedChange(entity, component, copy.stamps === null || isBinding)) continue;
    if (component) {
      component._entity = null;
      applyComponent(entity, field, new ComponentData(component, component._flags), true);
    } else if (field !== OWNER) {
      entity.tryDetachComponentByName(field);
    } else {
      entity._owner = theirs.owner();
    }
    stamps.set(id, field, stamps.receive(stamp));
    taken.push({ id, field, stamp });
  }
}

/** Whether an older version of the app has changed a component that has not been written since. */
function isUnrecordedChange(entity: Entity, theirs: Component | null, mayDiffer: boolean): boolean {
  if (!theirs || entity.scene()._stamps.get(entity.id(), theirs.className) > 0) return false;
  const ours = entity.tryGetComponentByName(theirs.className);
  return !ours || (mayDiffer && encode(ours) !== encode(theirs));
}

function encode(component: Component): string {
  const serializer = new JsonSerializer();
  serializer.serializeNonPrimitive(component.className, component);
  return serializer.encode();
}
