import { Component } from '../scene/Component';
import type { StampTable } from '../scene/EditStamps';
import { Entity } from '../scene/Entity';
import { actorOfID } from '../scene/getGlobalID';
import { DetachedEntities, Scene } from '../scene/Scene';
import { JsonDeserializer } from '../scene/serializer/JsonDeserializer';
import { JsonSerializer } from '../scene/serializer/JsonSerializer';
import { type ActorNumber, ComponentFilterMasks, type EntityID, PersistenceType } from '../scene/types';
import { type EntityData, SceneSync, snapshotSync } from '../simulation/SceneSync';
import { assertReadable, ENTRY, encodeScene, STAMPS_ENTRY } from './SceneStore';

/** A stored or received copy of a room's scene, before it is merged into this device's scene. */
export interface SceneCopy {
  readonly entities: Map<EntityID, Entity>;
  /** Null if no edits were recorded, as in scenes written by older versions of the app. */
  readonly stamps: StampTable | null;
  readonly time: number;
  /** Null for a stored scene, and for a copy from an old version of the app. */
  readonly live: LiveState | null;
}

/** Identifies the room messages that a copy already includes. */
export interface RoomPosition {
  /** The last applied `seq` of each sender. */
  applied: Map<ActorNumber, number>;
  /** The donor's last sent `seq`. The copy includes the donor's own messages even before they are echoed. */
  sent: number;
}

/** What a member knows about its copy, apart from the scene. */
export interface Provenance {
  /** Null if the room's messages have no sequence numbers. */
  position: RoomPosition | null;
  /** The stored version that the copy includes. */
  base?: string;
  /** The copy includes everything that was sent to the room. */
  isComplete?: boolean;
}

/** What a member's copy contains in addition to the stored form of the scene. */
interface LiveState extends Provenance {
  /** The stored components that are synchronized: the stored form has no flags. */
  synchronized: Map<EntityID, string[]>;
  /** The synchronized components that the stored form omits. */
  unstored: SceneSync;
  /** The entities of visitors. */
  presence: SceneSync;
}

const LIVE_ENTRY = 'live';

/** The key under which a member stores its copy for a joining device. */
export function copyKey(room: string, donor: ActorNumber, recipient: ActorNumber): string {
  return `${room}_transient_${donor}_${recipient}`;
}

/** Serializes the scene for a joining device. A visitor's copy contains only visitors, since the rest is untrusted. */
export function encodeCopy(scene: Scene, provenance: Provenance, isVisitor: boolean): string {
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
    ...provenance,
    synchronized,
    unstored: snapshotSync(unstored),
    presence: snapshotSync(presence),
  };
  const serializer = new JsonSerializer();
  serializer.serializeAny(LIVE_ENTRY, live);
  return encodeScene(isVisitor ? new Scene() : scene, serializer, true);
}

/** Throws if the copy contains anything that this version of the app does not know, since it must not get lost. */
export function decodeCopy(json: string): SceneCopy {
  const deserializer = decode(json);
  const entities = deserializer.deserializeNonPrimitive(ENTRY, DetachedEntities);
  assertReadable(deserializer);
  const stamps = deserializer.deserializeAny(STAMPS_ENTRY) as StampTable | undefined;
  const live = deserializer.deserializeAny(LIVE_ENTRY) as LiveState | undefined;
  if (live) {
    for (const [id, classNames] of live.synchronized) {
      const components = entities.get(id)?.components();
      for (const className of classNames) {
        const component = components?.[className];
        if (component) component._flags |= ComponentFilterMasks.Synchronized;
      }
    }
    for (const [id, data] of live.unstored.new) addUnstored(entities, id, data);
  }
  return { entities, stamps: stamps ?? null, time: entities.time, live: live ?? null };
}

/** Reads the room's stored scene, without the actors that were present at that time. */
export function decodeStored(json: string): SceneCopy {
  const copy = decodeCopy(json);
  for (const [id, entity] of copy.entities) {
    if (entity.persistence() !== PersistenceType.Scene) copy.entities.delete(id);
  }
  return copy;
}

/** Returns the only usable part of a visitor's copy. Apply it with `applyPresence`. */
export function decodePresence(json: string): SceneSync {
  const { presence } = Object(decode(json).deserializeAny(LIVE_ENTRY));
  return presence instanceof SceneSync ? presence : new SceneSync();
}

function addUnstored(entities: Map<EntityID, Entity>, id: EntityID, data: EntityData): void {
  let entity = entities.get(id);
  if (!entity) {
    const { owner, ...options } = data.parseMeta();
    entity = new Entity(null, id, undefined, options);
    entity._owner = owner;
    entities.set(id, entity);
  }
  for (const [className, { component, flags }] of data.comp) {
    if (!(component instanceof Component) || entity.has(component.constructor as never)) continue;
    component._flags = flags;
    entity.components()[className] = component;
    component._setEntity(entity);
  }
}

function isStored(entity: Entity, component: Component): boolean {
  return entity.persistence() !== PersistenceType.None && component.isPersisted();
}

function decode(json: string): JsonDeserializer {
  const deserializer = new JsonDeserializer();
  deserializer.decode(json);
  return deserializer;
}
