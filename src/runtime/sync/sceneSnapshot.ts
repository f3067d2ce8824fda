import type { Component } from '../scene/Component';
import type { Entity } from '../scene/Entity';
import { actorOfID } from '../scene/getGlobalID';
import { Scene } from '../scene/Scene';
import { JsonDeserializer } from '../scene/serializer/JsonDeserializer';
import { JsonSerializer } from '../scene/serializer/JsonSerializer';
import { type ActorNumber, type EntityID, PersistenceType } from '../scene/types';
import { applyPresence } from '../simulation/applyPresence';
import { SceneSync, snapshotSync } from '../simulation/SceneSync';
import { encodeScene, readScene } from './SceneStore';

/** Identifies the room messages that a snapshot already includes. */
export interface SnapshotPosition {
  /** The last applied `seq` of each sender. */
  applied: Map<ActorNumber, number>;
  /** The donor's last sent `seq`. The snapshot includes the donor's own messages even before they are echoed. */
  sent: number;
}

/** What a snapshot contains in addition to the stored form of the scene. */
interface LiveState {
  /** Null if the room's messages have no sequence numbers. */
  position: SnapshotPosition | null;
  /** The stored components that are synchronized: the stored form has no flags. */
  synchronized: Map<EntityID, string[]>;
  /** The synchronized components that the stored form omits. */
  unstored: SceneSync;
  /** The entities of visitors. */
  presence: SceneSync;
}

const LIVE_ENTRY = 'live';

export function snapshotKey(room: string, donor: ActorNumber, recipient: ActorNumber): string {
  return `${room}_transient_${donor}_${recipient}`;
}

/**
 * Serializes the scene for a joining device. A visitor's snapshot contains only visitor presence, since the rest is
 * untrusted.
 */
export function writeSnapshot(scene: Scene, position: SnapshotPosition | null, isVisitor: boolean): string {
  const synchronized = new Map<EntityID, string[]>();
  const unstored: Component[] = [];
  const presence: Component[] = [];
  scene.forEachEntity((entity) => {
    const components = Object.values(entity.components()).filter((component) => component.isSynchronized());
    if (entity._isFromVisitor || (isVisitor && actorOfID(entity.id()) === scene._actorNumber)) {
      presence.push(...components);
    } else if (!isVisitor && components.length > 0) {
      const classNames = components.map(({ className }) => className);
      synchronized.set(entity.id(), classNames);
      unstored.push(...components.filter((component) => !isStored(entity, component)));
    }
  });
  const live: LiveState = {
    position,
    synchronized,
    unstored: snapshotSync(unstored),
    presence: snapshotSync(presence),
  };
  const serializer = new JsonSerializer();
  serializer.serializeAny(LIVE_ENTRY, live);
  return encodeScene(isVisitor ? new Scene() : scene, serializer);
}

/** Loads an editor's snapshot. Returns its position, if it has one. */
export function readSnapshot(
  json: string,
  scene: Scene,
  visitors: readonly ActorNumber[],
): SnapshotPosition | null {
  const deserializer = decode(json);
  readScene(deserializer, scene);
  const live = deserializer.deserializeAny(LIVE_ENTRY) as LiveState | undefined;
  if (!live) return null;
  for (const [id, classNames] of live.synchronized) {
    const entity = scene.tryGetEntityByID(id);
    for (const className of classNames) entity?.tryGetComponentByName(className)?.makeSynchronized();
  }
  live.unstored.applyToScene(scene);
  applyPresence(live.presence, scene, visitors);
  return live.position;
}

/** Returns the only usable part of a visitor's snapshot. Apply it with `applyPresence`. */
export function readPresence(json: string): SceneSync {
  const { presence } = Object(decode(json).deserializeAny(LIVE_ENTRY));
  return presence instanceof SceneSync ? presence : new SceneSync();
}

function isStored(entity: Entity, component: Component): boolean {
  return entity.persistence() !== PersistenceType.None && component.isPersisted();
}

function decode(json: string): JsonDeserializer {
  const deserializer = new JsonDeserializer();
  deserializer.decode(json);
  return deserializer;
}
