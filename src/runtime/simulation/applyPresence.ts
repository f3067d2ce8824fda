import { log } from '../logging/log';
import { GLTFModelComponent } from '../render/renderComponents';
import { Component } from '../scene/Component';
import { CoordinateSystemComponent } from '../scene/CoordinateSystemComponent';
import { actorOfID, getGlobalID } from '../scene/getGlobalID';
import type { Scene } from '../scene/Scene';
import { TransformComponent } from '../scene/TransformComponent';
import { type ActorNumber, type EntityID, PersistenceType } from '../scene/types';
import { ComponentData, type SceneSync } from './SceneSync';

const COORDINATE_SYSTEM_PARTS = [CoordinateSystemComponent.className, TransformComponent.className];

/** The components of avatars, coordinate systems, balls and players. Higher layers define some of them. */
const PRESENCE_PARTS: ReadonlySet<string> = new Set([
  ...COORDINATE_SYSTEM_PARTS,
  'AvatarComponent',
  'BasketballComponent',
  'BasketballPlayerComponent',
  'CameraComponent',
  'GLTFModelComponent',
  'ManipulationExcluderComponent',
  'TransformSmoothingComponent',
  'VisibleComponent',
]);

/** Three times what a visitor of the app has at most. */
const MAX_ENTITIES_PER_VISITOR = 32;
/** One stranger can join many times. */
const MAX_ENTITIES = 500;

/** This device's URLs of the models that visitors may show, by path below the asset folder. */
const models = new Map<string, string>();

/** Lets visitors show models, given by their paths below the asset folder. Each device loads them from its own host. */
export function allowVisitorModels(urlOf: (path: string) => string, paths: readonly string[]): void {
  for (const path of paths) models.set(path, urlOf(path));
}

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
  for (const entities of [sync.new, sync.dirty]) {
    for (const { comp } of entities.values()) retainParts(comp);
  }
  limitEntities(sync, scene);
  sync.owners.clear();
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

function retainParts(components: Map<string, ComponentData>): void {
  for (const [className, { component, flags }] of components) {
    const part = component instanceof Component && PRESENCE_PARTS.has(className) ? toPart(component) : null;
    if (part) components.set(className, new ComponentData(part, flags));
    else components.delete(className);
  }
}

/** Returns a component as this device may show it, if at all. */
function toPart(component: Component): Component | null {
  if (component instanceof TransformComponent) {
    // Anything larger could cover the view. A quaternion that is not of unit length scales, too.
    const { scale, quaternion } = component._state.transform;
    scale.clampScalar(-1, 1);
    quaternion.normalize();
    return component;
  }
  if (component instanceof GLTFModelComponent) {
    const { uri } = component._state;
    const path = typeof uri === 'string' && [...models.keys()].find((known) => uri.endsWith(`/${known}`));
    return path ? new GLTFModelComponent({ uri: models.get(path) }) : null;
  }
  // The handlers of these components expect no objects.
  return Object.values(component._state).some((value) => typeof value === 'object') ? null : component;
}

function limitEntities({ new: added }: SceneSync, scene: Scene): void {
  const isNew = (id: EntityID) => !scene.tryGetEntityByID(id);
  if (![...added.keys()].some(isNew)) return;
  const counts = new Map<ActorNumber, number>();
  let total = 0;
  const fits = (id: EntityID) => {
    const count = (counts.get(actorOfID(id)) ?? 0) + 1;
    if (count > MAX_ENTITIES_PER_VISITOR || total >= MAX_ENTITIES) return false;
    counts.set(actorOfID(id), count);
    total++;
    return true;
  };
  scene.forEachEntity((entity) => entity._isFromVisitor && fits(entity.id()));
  for (const id of added.keys()) if (isNew(id) && !fits(id)) added.delete(id);
}
