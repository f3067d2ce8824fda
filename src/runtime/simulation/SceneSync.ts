import { Component } from '../scene/Component';
import type { Entity } from '../scene/Entity';
import type { Scene } from '../scene/Scene';
import type { SceneDelta } from '../scene/SceneDelta';
import { registryInstance } from '../scene/serializer/SerializerRegistry';
import { type ActorNumber, type EntityID, PersistenceType } from '../scene/types';

/** A component with its flags at the moment when it joined the batch. */
export class ComponentData {
  static readonly className = 'ComponentData';

  constructor(
    /** From another device it can be anything, and nothing when its class is unknown here. */
    readonly component: unknown,
    readonly flags: number,
  ) {}
}

/** An entity's components in a batch, with what it takes to make the entity. */
export class EntityData {
  static readonly className = 'EntityData';

  /** Owner, name and persistence, with blanks between them. */
  meta: string;
  /** By class name. */
  readonly comp = new Map<string, ComponentData>();

  constructor(owner: ActorNumber | null, name: string, persistence: PersistenceType) {
    this.meta = `${owner} ${name} ${persistence}`;
  }

  parseMeta(): { owner: ActorNumber; name: string; persistence: PersistenceType } {
    const words = this.meta.split(' ');
    return {
      owner: Number.parseInt(words[0] ?? '', 10),
      name: words.slice(1, -1).join(' '),
      persistence: Number.parseInt(words[words.length - 1] ?? '', 10) as PersistenceType,
    };
  }
}

type EntityMap = Map<EntityID, EntityData>;

/**
 * What this device changed in its own entities since the last batch. It holds the components themselves: their states
 * are those of the moment when the batch is written.
 */
export class SceneSync {
  static readonly className = 'SceneSync';

  readonly new: EntityMap = new Map();
  readonly dirty: EntityMap = new Map();
  /** The class names that an entity has lost. */
  readonly deleted = new Map<EntityID, string[]>();

  addSceneDelta(delta: SceneDelta): void {
    for (const components of delta.getAllNewComponents().values()) {
      for (const component of components) {
        if (!isShared(component)) continue;
        addTo(this.new, component);
        // Removals are applied after additions, so one from earlier in the batch would undo this.
        this.forgetDeleted(component);
      }
    }
    for (const components of delta.getAllDirtyComponents().values()) {
      for (const component of components) if (isShared(component)) addTo(this.dirty, component);
    }
    delta.forEachDeletedContext(({ entityID, owned, synchronized, component: { className } }) => {
      if (!owned || !synchronized) return;
      removeFrom(this.new, entityID, className);
      removeFrom(this.dirty, entityID, className);
      const classNames = this.deleted.get(entityID);
      if (classNames) classNames.push(className);
      else this.deleted.set(entityID, [className]);
    });
  }

  applyToScene(scene: Scene): void {
    for (const [id, data] of this.new) {
      const entity = scene.tryGetEntityByID(id) ?? createEntity(scene, id, data);
      forEachComponent(entity, data, (component, flags) => {
        const present = entity.tryGetComponentByName(component.className);
        if (present) {
          present.applySync(component._state, flags);
        } else {
          component._flags = flags;
          entity.attach(component);
        }
      });
    }

    for (const [id, classNames] of this.deleted) {
      const entity = scene.tryGetEntityByID(id);
      if (!entity) continue;
      // Removed as a whole, it leaves its children where they are in the world.
      if (Object.keys(entity.components()).every((className) => classNames.includes(className))) {
        scene.removeEntity(entity, false);
      } else {
        for (const className of classNames) entity.tryDetachComponentByName(className);
      }
    }

    for (const [id, data] of this.dirty) {
      const entity = scene.tryGetEntityByID(id);
      if (!entity) continue;
      forEachComponent(entity, data, (component, flags) => {
        const { className } = component;
        const present = entity.tryGetComponentByName(className);
        if (present) present.applySync(component._state, flags);
        else if (!this.deleted.get(id)?.includes(className)) {
          throw new Error(
            `Entity '${entity.name()}' received a sync for a dirty ${className} that didn't exist!`,
          );
        }
      });
    }
  }

  clean(): void {
    this.new.clear();
    this.dirty.clear();
    this.deleted.clear();
  }

  empty(): boolean {
    return this.new.size + this.dirty.size + this.deleted.size === 0;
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

  private forgetDeleted(component: Component): void {
    const id = component.entity().id();
    const rest = this.deleted.get(id)?.filter((className) => className !== component.className);
    if (rest?.length) this.deleted.set(id, rest);
    else this.deleted.delete(id);
  }
}

/** Every device answers for its own entities only. */
function isShared(component: Component): boolean {
  return component.isOwned() && component.isSynchronized();
}

function addTo(map: EntityMap, component: Component): void {
  const entity = component.entity();
  let data = map.get(entity.id());
  if (!data) {
    data = new EntityData(entity.owner(), entity.name(), entity.persistence());
    map.set(entity.id(), data);
  }
  const { className, _flags: flags } = component;
  // What moves in every frame is already there.
  const present = data.comp.get(className);
  if (present?.component === component && present.flags === flags) return;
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
  return entity;
}

function forEachComponent(
  entity: Entity,
  data: EntityData,
  visit: (component: Component, flags: number) => void,
): void {
  for (const [className, { component, flags }] of data.comp) {
    if (component instanceof Component) visit(component, flags);
    // An unknown class is skipped; whoever has read the batch knows of it.
    else if (component !== undefined)
      throw new Error(`Entity '${entity.name()}' received a sync for a non-stateful ${className}!`);
  }
}

registryInstance.register(
  ComponentData,
  (serializer, { component, flags }) => {
    serializer.serializeNumber('f', flags);
    serializer.serializeAny('c', component);
  },
  (deserializer) => new ComponentData(deserializer.deserializeAny('c'), deserializer.deserializeNumber('f')),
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
  },
  (deserializer) => {
    const sync = new SceneSync();
    deserializer.deserializeNumberNonPrimitiveMap(sync.new, 'n', EntityData);
    deserializer.deserializeNumberNonPrimitiveMap(sync.deleted, 'de', Array<string>);
    deserializer.deserializeNumberNonPrimitiveMap(sync.dirty, 'di', EntityData);
    return sync;
  },
);
