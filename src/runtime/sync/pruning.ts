import type { Entity } from '../scene/Entity';
import type { Scene } from '../scene/Scene';
import { type ActorNumber, PersistenceType } from '../scene/types';
import type { NetworkTransport } from './NetworkTransport';

export function removeEntities(scene: Scene, shouldRemove: (entity: Entity) => boolean): void {
  // `tryRemove`, because some are removed along with their parents.
  for (const entity of [...scene._entities.values()].filter(shouldRemove)) entity.tryRemove();
}

/**
 * Removes the presence of actors that are no longer in the room. Synchronous where the transport knows the members;
 * otherwise it has to request them, and returns a promise.
 */
export function removeAbsent(scene: Scene, transport: NetworkTransport): Promise<void> | undefined {
  const prune = (present: { has(actor: ActorNumber): boolean }) =>
    removeEntities(scene, (entity) => {
      const owner = entity.owner() ?? -1;
      const isPresence = entity.persistence() === PersistenceType.Actor || entity._isFromVisitor;
      // After a reconnect, this device's actor number differs from the one on its entities.
      return isPresence && !present.has(owner) && owner !== scene._actorNumber;
    });
  const members = transport.members();
  if (!members) return transport.currentActors().then(prune);
  prune(members);
}
