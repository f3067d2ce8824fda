import { log } from '../logging/log';
import { Component } from '../scene/Component';
import type { Entity } from '../scene/Entity';
import type { Scene } from '../scene/Scene';
import type { SceneDelta } from '../scene/SceneDelta';
import { logUnserializable } from '../scene/serializer/logUnserializable';
import { registryInstance } from '../scene/serializer/SerializerRegistry';
import { type ActorNumber, type EntityID, LocalChanges, PersistenceType } from '../scene/types';

/** A component with the flags it had when it was added to the batch. */
export class ComponentData {
  static readonly className = 'ComponentData';

  constructor(
    /** Unvalidated when received; undefined if it could not be read. */
    readonly component: unknown,
    readonly flags: number,
  ) {}
}

/** An entity's components in a batch, with the metadata needed to create the entity. */
export class EntityData {
  static readonly className = 'EntityData';

  /** Owner, name and persistence, separated by spaces. */
  meta: string;
  /** By class name. */
  readonly comp = new Map<string, ComponentData>();
  /** The entity itself. Set only on the sending device. */
  source: Entity | null = null;
  /** On a receiving device: the entity was announced earlier, so if it is missing it has been deleted. */
  isExisting = false;

  constructor(owner: ActorNumber | null, name: string, persistence: PersistenceType) {
    this.meta = `${owner} ${name} ${persistence}`;
  }

  parseMeta(): { owner: ActorNumber; name: string; persistence: PersistenceType } {
    const tokens = this.meta.split(' ');
    return {
      owner: Number.parseInt(tokens[0] ?? '', 10),
      name: tokens.slice(1, -1).join(' '),
      persistence: Number.parseInt(tokens[tokens.length - 1] ?? '', 10) as PersistenceType,
    };
  }
}

type EntityMap = Map<EntityID, EntityData>;
type ComponentPredicate = (id: EntityID, className: string) => boolean;

/**
 * A batch of this device's changes to its own entities. It references the live components, so their states are
 * captured when the batch is serialized.
 */
export class SceneSync {
  static readonly className = 'SceneSync';

  readonly new: EntityMap = new Map();
  readonly dirty: EntityMap = new Map();
  /** The class names of detached components, by entity. */
  readonly deleted = new Map<EntityID, string[]>();
  /** Entities removed entirely, including any components that a receiver has added. */
  readonly removed = new Set<EntityID>();

  /** Adding the same delta again later in its frame is harmless. */
  addSceneDelta(delta: SceneDelta): void {
    for (const id of delta._sharedRemovals) this.removed.add(id);
    for (const { entity, className } of delta._sharedDetaches) {
      if (!entity.tryGetComponentByName(className)?.isSynchronized()) this.addDeleted(entity, className);
    }
    for (const components of delta.getAllNewComponents().values()) this.addChanged(components);
    for (const components of delta.getAllDirtyComponents().values()) this.addChanged(components);
  }

  /** Adds a component that receivers attach if they lack it. */
  addNew(component: Component): void {
    const { className } = component;
    const id = component.entity().id();
    addTo(this.new, component);
    removeFrom(this.dirty, id, className);
    // Deletions are applied after additions, so one from earlier in the batch would undo this.
    const rest = this.deleted.get(id)?.filter((name) => name !== className);
    if (rest?.length) this.deleted.set(id, rest);
    else this.deleted.delete(id);
  }

  /** Records that the receivers now have this batch's new entities. */
  markSent(): void {
    for (const { source } of this.new.values()) if (source) source._isShared = true;
  }

  /** Whether the batch changes the entity or, if `className` is given, that component of it. */
  touches(id: EntityID, className?: string): boolean {
    if (this.removed.has(id)) return true;
    if (className === undefined) return this.new.has(id) || this.dirty.has(id) || this.deleted.has(id);
    return Boolean(
      this.dirty.get(id)?.comp.has(className) ||
        this.new.get(id)?.comp.has(className) ||
        this.deleted.get(id)?.includes(className),
    );
  }

  /** Drops the entries of all entities for which `keep` returns false. */
  retainEntities(keep: (id: EntityID) => boolean): void {
    const ids = [...this.new.keys(), ...this.dirty.keys(), ...this.deleted.keys(), ...this.removed];
    for (const id of ids.filter((entityID) => !keep(entityID))) {
      for (const entries of [this.new, this.dirty, this.deleted, this.removed]) entries.delete(id);
    }
  }

  /** Entries that cannot be applied are logged and skipped. Superseded entries are skipped silently. */
  applyToScene(scene: Scene, isSuperseded: ComponentPredicate = () => false): void {
    for (const [id, data] of this.new) {
      for (const [className, entry] of data.comp) {
        if (isSuperseded(id, className)) continue;
        try {
          const entity =
            scene.tryGetEntityByID(id) ?? (data.isExisting ? null : createEntity(scene, id, data));
          if (entity) applyComponent(entity, className, entry, true);
        } catch (error) {
          logSkipped(error);
        }
      }
    }

    for (const id of this.removed) scene.tryRemoveEntityByID(id, false);
    for (const [id, classNames] of this.deleted) {
      const entity = scene.tryGetEntityByID(id);
      if (!entity) continue;
      try {
        const detached = classNames.filter((className) => !isSuperseded(id, className));
        detachComponents(entity, detached);
      } catch (error) {
        logSkipped(error);
      }
    }

    for (const [id, data] of this.dirty) {
      const entity = scene.tryGetEntityByID(id);
      if (!entity) continue;
      for (const [className, entry] of data.comp) {
        if (isSuperseded(id, className)) continue;
        try {
          applyComponent(entity, className, entry, false);
        } catch (error) {
          logSkipped(error);
        }
      }
    }
  }

  clean(): void {
    this.new.clear();
    this.dirty.clear();
    this.deleted.clear();
    this.removed.clear();
  }

  empty(): boolean {
    return this.new.size + this.dirty.size + this.deleted.size + this.removed.size === 0;
  }

  getStats() {
    let removed = 0;
    for (const classNames of this.deleted.values()) removed += classNames.length;
    return {
      entities: { new: this.new.size, deleted: this.deleted.size, dirty: this.dirty.size },
      components: { new: count(this.new), deleted: removed, dirty: count(this.dirty) },
    };
  }

  toString(): string {
    return Object.entries(this.getStats())
      .map(([kind, stats]) => {
        const title = kind === 'entities' ? 'Entities' : 'Components';
        return `${title}: new (${stats.new}), deleted (${stats.deleted}), dirty (${stats.dirty})`;
      })
      .join('\n');
  }

  private addChanged(components: Iterable<Component>): void {
    for (const component of components) {
      // Changes applied from a peer have no bits set, so they are never sent back.
      const changes = component._localChanges;
      if (changes === 0 || !component.isSynchronized()) continue;
      if (!(changes & LocalChanges.AsOwner) && !component.isOwned()) continue;
      if (changes & LocalChanges.Attached) this.addNew(component);
      else addTo(this.dirty, component);
    }
  }

  private addDeleted(entity: Entity, className: string): void {
    const id = entity.id();
    removeFrom(this.new, id, className);
    removeFrom(this.dirty, id, className);
    const classNames = this.deleted.get(id);
    if (!classNames) this.deleted.set(id, [className]);
    else if (!classNames.includes(className)) classNames.push(className);
    // Receivers remove an entity that has lost its last component.
    const isKept = (component: Component) => component.isPersisted() || component.isSynchronized();
    if (!Object.values(entity.components()).some(isKept)) entity._isShared = false;
  }
}

function addTo(map: EntityMap, component: Component): void {
  const entity = component.entity();
  let data = map.get(entity.id());
  if (!data) {
    data = new EntityData(entity.owner(), entity.name(), entity.persistence());
    data.source = entity;
    map.set(entity.id(), data);
  }
  const { className, _flags: flags } = component;
  // Avoids an allocation per frame for a component that keeps changing.
  const existing = data.comp.get(className);
  if (existing?.component === component && existing.flags === flags) return;
  data.comp.set(className, new ComponentData(component, flags));
}

function removeFrom(map: EntityMap, id: EntityID, className: string): void {
  const data = map.get(id);
  if (data?.comp.delete(className) && data.comp.size === 0) map.delete(id);
}

function count(map: EntityMap): number {
  let total = 0;
  for (const { comp } of map.values()) total += comp.size;
  return total;
}

function createEntity(scene: Scene, id: EntityID, data: EntityData): Entity {
  const { owner, name, persistence } = data.parseMeta();
  const entity = scene._createEntityWithIDAndOptions(id, { name, persistence });
  entity._owner = owner;
  entity._isShared = true;
  return entity;
}

function applyComponent(
  entity: Entity,
  className: string,
  { component, flags }: ComponentData,
  isNew: boolean,
): void {
  // The deserializer has already reported a component that it could not read.
  if (component === undefined) return;
  if (!(component instanceof Component) || component.className !== className) {
    throw new Error(`Entity '${entity.name()}' received a sync for a non-stateful ${className}!`);
  }
  const existing = entity.tryGetComponentByName(className);
  if (existing) {
    // A batch carries complete states, so a missing field was deleted, e.g. because the component was replaced.
    const state = existing._state as Record<string, unknown>;
    for (const field in state) if (!(field in component._state)) delete state[field];
    existing.applySync(component._state, flags);
  } else if (isNew) {
    component._flags = flags;
    entity.attach(component);
    component._localChanges = 0;
  } else {
    throw new Error(`Entity '${entity.name()}' received a sync for a dirty ${className} that didn't exist!`);
  }
}

function detachComponents(entity: Entity, classNames: readonly string[]): void {
  // Desynchronize first, so this device does not rebroadcast the deletion if it owns the entity.
  for (const className of classNames) entity.tryGetComponentByName(className)?.makeDesynchronized();
  if (Object.keys(entity.components()).every((className) => classNames.includes(className))) {
    // Removing the entity before its transform keeps the world pose of its children.
    entity.remove(false);
  } else {
    for (const className of classNames) entity.tryDetachComponentByName(className);
  }
}

function logSkipped(error: unknown): void {
  log.warn(`Skipped an entry of a sync: ${error}`);
}

registryInstance.register(
  ComponentData,
  (serializer, { component, flags }) => {
    serializer.serializeNumber('f', flags);
    try {
      serializer.serializeAny('c', component);
    } catch (error) {
      logUnserializable(error);
    }
  },
  (deserializer) => {
    try {
      return new ComponentData(deserializer.deserializeAny('c'), deserializer.deserializeNumber('f'));
    } catch (error) {
      logSkipped(error);
      return new ComponentData(undefined, 0);
    }
  },
);

registryInstance.register(
  EntityData,
  (serializer, { meta, comp }) => {
    serializer.serializeString('m', meta);
    serializer.serializeStringNonPrimitiveMap('c', comp, ComponentData);
  },
  (deserializer) => {
    const data = new EntityData(null, '', PersistenceType.None);
    data.meta = deserializer.deserializeString('m');
    deserializer.deserializeStringNonPrimitiveMap(data.comp, 'c', ComponentData);
    return data;
  },
);

registryInstance.register(
  SceneSync,
  (serializer, sync) => {
    serializer.serializeNumberNonPrimitiveMap('n', sync.new, EntityData);
    serializer.serializeNumberNonPrimitiveMap('de', sync.deleted, Array);
    serializer.serializeNumberNonPrimitiveMap('di', sync.dirty, EntityData);
    const existing = [...sync.new].filter(([, { source }]) => source?._isShared).map(([id]) => id);
    if (existing.length > 0) serializer.serializeNumberArray('x', existing);
    if (sync.removed.size > 0) serializer.serializeNumberArray('r', [...sync.removed]);
  },
  (deserializer) => {
    const sync = new SceneSync();
    deserializer.deserializeNumberNonPrimitiveMap(sync.new, 'n', EntityData);
    deserializer.deserializeNumberNonPrimitiveMap(sync.deleted, 'de', Array<string>);
    deserializer.deserializeNumberNonPrimitiveMap(sync.dirty, 'di', EntityData);
    for (const [id, classNames] of sync.deleted) {
      if (!Array.isArray(classNames) || classNames.some((name) => typeof name !== 'string'))
        sync.deleted.delete(id);
    }
    const [existing, removed]: [EntityID[], EntityID[]] = [[], []];
    deserializer.deserializeNumberArray(existing, 'x');
    deserializer.deserializeNumberArray(removed, 'r');
    for (const id of existing) {
      const data = sync.new.get(id);
      if (data) data.isExisting = true;
    }
    for (const id of removed) sync.removed.add(id);
    return sync;
  },
);

/** Returns a batch that creates the given components and their entities on a device that has none of them. */
export function snapshotSync(components: Iterable<Component>): SceneSync {
  const sync = new SceneSync();
  for (const component of components) sync.addNew(component);
  for (const data of sync.new.values()) data.source = null;
  return sync;
}
