import type { Component, ComponentClass } from './Component';
import type { Entity } from './Entity';
import type { Scene } from './Scene';

/**
 * Keeps one of the entities with a component of which a scene needs only one: devices that open a new space at the same
 * time each create their own. The one that was written last stays. Each device removes only what it owns, so two devices
 * never remove both.
 *
 * @param isVisitor This device's own entity exists nowhere else, so any other replaces it.
 */
export function removeDuplicates(scene: Scene, type: ComponentClass, isVisitor: boolean): void {
  if (scene.componentCount(type) < 2) return;
  const isOwn = (entity: Entity) => entity.owner() === scene._actorNumber;
  const lastWrite = (entity: Entity) =>
    isVisitor && isOwn(entity) ? -1 : Math.max(0, ...scene._stamps.fieldsOf(entity.id()).values());
  const entities: Entity[] = [];
  scene.forEachWithComponent<Component>(type, (entity) => entities.push(entity));
  const [, ...duplicates] = entities.sort((a, b) => lastWrite(b) - lastWrite(a) || a.id() - b.id());
  for (const entity of duplicates) if (isOwn(entity)) entity.remove();
}
