/*
 * Holds the components of one scene object under their class names and keeps three things in step:
 * this map, each component's link back to its entity, and the scene's index. Attaching and
 * detaching therefore go through `attach` and `tryDetachComponentByName`, which update all three
 * in a fixed order. Removal is handed to the scene, and the owner field is set beforehand to
 * decide whom it affects. The registration at the end writes and reads entities without a scene,
 * so an entity can hold components before it joins one. Methods starting with `try` return null or
 * do nothing where their counterparts throw.
 */
import { OxlError } from '../errors/OxlError';
import { log } from '../logging/log';
import type { Component, ComponentClass } from './Component';
import type { Scene } from './Scene';
import { JsonDeserializer } from './serializer/JsonDeserializer';
import { JsonSerializer } from './serializer/JsonSerializer';
import { registryInstance } from './serializer/SerializerRegistry';
import { assertSupported, SerializerVersions } from './serializer/SerializerVersions';
import type { TransformComponent } from './TransformComponent';
import {
  type ActorNumber,
  ComponentFilterMasks,
  type EntityID,
  type EntityOptions,
  PersistenceType,
} from './types';

export type Components = Record<string, Component>;

/** A named object of a scene, with at most one component of each class. Created and removed through its scene. */
export class Entity {
  static readonly className = 'Entity';

  /**
   * Null while the entity is being deserialized and after it has been removed. In that state
   * `attach` throws, but detaching still works.
   */
  _scene: Scene | null;
  /**
   * Is 0 only without a scene, since the constructor rejects a falsy id together with a scene.
   */
  _id: EntityID;
  /** Null for entities stored before owners existed; they belong to no device. */
  _owner: ActorNumber | null;
  _name: string | null;
  _persistence: PersistenceType;
  /** Keyed by class name, in attach order. */
  readonly _components: Components;
  /** Other devices already have this entity, so a sync must not recreate it where it was deleted. */
  _isShared = false;
  /** Part of the presence of a user who may not edit the space. Never stored. */
  _isFromVisitor = false;

  /**
   * Keeps the given `components` object itself and does not link its components to this entity, so
   * a caller that passes a filled one must call `_setEntity` on them.
   */
  constructor(
    scene: Scene | null,
    id: EntityID,
    components: Components = emptyComponents(),
    { name = null, persistence = PersistenceType.None }: EntityOptions = {},
  ) {
    if (this.constructor !== Entity) {
      throw new OxlError(
        `Cannot instantiate new instances of ${this.constructor.name}. Entity cannot be extended`,
      );
    }
    if (scene && !id) throw new OxlError('[Entity] Could not create a new entity that does not have an id');
    this._scene = scene;
    this._id = id;
    // A new entity belongs to this device, even if its id was allocated for another actor.
    this._owner = scene ? scene._actorNumber : null;
    this._name = name;
    this._persistence = persistence;
    this._components = components;
  }

  name(): string {
    return this._name ?? '';
  }

  /**
   * Only stores the name. No component becomes dirty and the scene is not notified.
   */
  setName(name: string): void {
    this._name = name;
  }

  id(): EntityID {
    return this._id;
  }

  owner(): ActorNumber | null {
    return this._owner;
  }

  persistence(): PersistenceType {
    return this._persistence;
  }

  /**
   * A switch to or from `Scene` needs a scene and throws without one, before anything has changed.
   * Switching between `None` and `Actor` works on any entity.
   */
  setPersistence(persistence: PersistenceType): this {
    const before = this._persistence;
    if (before === persistence) return this;
    if (before === PersistenceType.Scene || persistence === PersistenceType.Scene) {
      this.scene()._onPersistentChange();
    }
    // From here on `isSynchronized` is true for the persisted components of a `Scene` entity, so
    // the assignment has to come before the entity is shared.
    this._persistence = persistence;
    // The other devices lack the components that were not synchronized until now.
    if (persistence === PersistenceType.Scene) this.scene()._shareEntity(this);
    return this;
  }

  scene(): Scene {
    if (!this._scene) throw new OxlError('[Entity] Could not get scene. Entity is not in a scene');
    return this._scene;
  }

  tryGetScene(): Scene | null {
    return this._scene;
  }

  remove(removeChildEntities = true): void {
    if (!this._scene) {
      throw new OxlError('[Entity] Could not remove self from scene. Entity is not in a scene');
    }
    this._scene.removeEntity(this, removeChildEntities);
  }

  /**
   * Removes the entity on this device only, and keeps its children. A removal by the owner counts as a deletion for
   * everybody, and since actor numbers are reused, this device may seem to own what it has never created.
   */
  removeHere(): void {
    this._owner = null;
    this.remove(false);
  }

  /** Removes the entity and its children on every device, whoever owns them. */
  removeForAll(): void {
    // Taking ownership first makes this count as a removal by the owner. `scene()` throws if there
    // is no scene, so the owner then stays as it was.
    this._owner = this.scene()._actorNumber;
    this.remove();
  }

  tryRemove(removeChildEntities = true): void {
    this._scene?.removeEntity(this, removeChildEntities);
  }

  transform(): TransformComponent {
    return this.getByClassName('TransformComponent') as TransformComponent;
  }

  /**
   * All checks come before the first write, so a failed call leaves both the entity and the
   * component unchanged.
   */
  attach(component: Component): this {
    if (!component) throw this.attachError('Component is null');
    const { className } = component;
    if (this._components[className]) throw this.attachError(`Same component attached twice, ${className}`);
    if (component._entity) throw this.attachError(`Component is attached to another entity, ${className}`);
    const scene = this._scene;
    if (!scene) throw this.attachError(`Entity is not a part of a scene, ${className}`);
    this._components[className] = component;
    // The link must be set before the scene indexes the component: without an entity,
    // `isPersisted` and `isSynchronized` return false whatever the flags say.
    component._setEntity(this);
    scene._indexComponentToEntity(this, component);
    return this;
  }

  /** Attaches a component that is synchronized with the room. */
  attachSynced(component: Component): this {
    this.attach(component);
    component.makeSynchronized();
    return this;
  }

  /** Attaches a component that is synchronized but never stored. */
  attachSyncedNonpersist(component: Component): this {
    // Setting flags needs no entity, only reading them does. Both are thus final by the time the
    // scene sees the component.
    component.setPersisted(false);
    component.makeSynchronized();
    return this.attach(component);
  }

  has(type: ComponentClass): boolean {
    return this._components[type.className] !== undefined;
  }

  tryGet<C extends Component>(type: ComponentClass<C>): C | null {
    return (this._components[type.className] as C | undefined) ?? null;
  }

  get<C extends Component>(type: ComponentClass<C>): C {
    return this.getByClassName(type.className) as C;
  }

  /**
   * Accepts names from outside: with the default components object, a name like `constructor`
   * finds nothing.
   */
  tryGetComponentByName(className: string): Component | null {
    return this._components[className] ?? null;
  }

  getComponentByName(className: string): Component {
    return this.getByClassName(className, 'component by class name');
  }

  detach<C extends Component>(type: ComponentClass<C>): C {
    const component = this.tryDetach(type);
    if (!component) {
      throw new OxlError(
        `[Entity] Could not detach component. A ${type.className} is not attached to this entity`,
      );
    }
    return component;
  }

  tryDetach<C extends Component>(type: ComponentClass<C>): C | null {
    return this.tryDetachComponentByName(type.className) as C | null;
  }

  /**
   * The one place where components leave the map; the other detach methods end here. Works without
   * a scene too, as `_scene` is optional.
   */
  tryDetachComponentByName(className: string): Component | null {
    const component = this._components[className];
    if (!component) return null;
    delete this._components[className];
    // The component is already gone from the map but still linked to the entity, so its flags,
    // owner and `entity()` can be read during this call. Clearing the link first would make every
    // flag read as false.
    this._scene?._detachComponentFromEntity(this, component);
    component._setEntity(null);
    return component;
  }

  /** Detaches this exact instance. */
  detachInstance<C extends Component>(component: C): C {
    const { className } = component;
    const attached = this._components[className];
    if (!attached) {
      throw new OxlError(
        `[Entity] Could not detach component instance. Entity does not have a component of this type attached to it: ${className}`,
      );
    }
    if (attached !== component) {
      throw new OxlError(
        `[Entity]  Could not detach component instance. The passed in component was not attached to the entity: ${className}`,
      );
    }
    return this.tryDetachComponentByName(className) as C;
  }

  /**
   * Returns null both for a missing argument and when nothing of this class is attached. Another
   * attached instance of the class stays where it is, and a warning is logged.
   */
  tryDetachInstance<C extends Component>(component: C | null | undefined): C | null {
    if (!component) return null;
    const attached = this._components[component.className];
    if (attached && attached !== component) {
      log.warn(
        '[Entity] Could not detach component instance. Entity has this type of component attached to it, \n      but not one. It will not be detached; returning null',
      );
      return null;
    }
    return this.tryDetachComponentByName(component.className) as C | null;
  }

  /** Stops when the callback returns false. */
  forEachComponent(visit: (component: Component) => unknown): void {
    // Compares with `false` strictly, so a callback without a return value visits everything. A
    // component detached before its turn is skipped.
    for (const className in this._components) {
      if (visit(this._components[className] as Component) === false) return;
    }
  }

  /**
   * Returns the live map, not a copy. Changing it directly would bypass the scene's index and the
   * component's link.
   */
  components(): Components {
    return this._components;
  }

  ensureHas(type: ComponentClass): this {
    const { className } = type;
    if (!this.has(type)) {
      throw new OxlError('[Entity] ensureHas component assertion failed: ', { className });
    }
    return this;
  }

  /** Creates a copy in the same scene. Omitted options default to this entity's values. */
  clone(options: EntityOptions & { synchronized?: boolean } = {}): Entity {
    if (!this._scene) throw new OxlError(`Entity [${this._id}] does not have a scene`);
    // Defaults replace only undefined, so an explicit `name: null` gives an unnamed copy.
    const { name = this._name, persistence = this._persistence, synchronized } = options;
    const copy = this._scene.createEntity({ name, persistence });
    const serializer = new JsonSerializer();
    const deserializer = new JsonDeserializer();
    // Each component takes a round trip through JSON, which gives the copy a state of its own.
    // `Object.values` takes a snapshot of the components first.
    for (const component of Object.values(this._components)) {
      serializer.serializeNonPrimitive('cmp', component);
      deserializer.decode(serializer.encode());
      const copied = deserializer.deserializeNonPrimitive('cmp', component.constructor as ComponentClass);
      copied.setPersisted(component.isPersisted());
      // Reads the flag itself, because `isSynchronized` is also true for any persisted component
      // of a `Scene` entity. For the same reason, `synchronized: false` does not keep such a
      // component from being synchronized.
      if (synchronized ?? component._hasFlag(ComponentFilterMasks.Synchronized)) copy.attachSynced(copied);
      else copy.attach(copied);
    }
    return copy;
  }

  makeSynchronized(): this {
    // Affects the components attached now; later ones keep their own flag.
    for (const className in this._components) this._components[className]?.makeSynchronized();
    return this;
  }

  hasSynchronizedComponents(): boolean {
    for (const className in this._components) {
      // Also true without any `Synchronized` flag, if the entity's persistence is `Scene` and one
      // component is persisted.
      if (this._components[className]?.isSynchronized()) return true;
    }
    return false;
  }

  /** Representation used in logs. */
  toJSON() {
    // `JSON.stringify` calls this, so neither the components nor the scene end up in the output.
    return { entityName: this._name, id: this._id, owner: this._owner, persistence: this._persistence };
  }

  private attachError(reason: string): OxlError {
    return new OxlError(`[Entity] Could not attach component. ${reason}, name: ${this.name()}`);
  }

  private getByClassName(className: string, what = 'component'): Component {
    const component = this._components[className];
    if (component) return component;
    // An empty name also falls back to the id, as in "entity '2'".
    const label = this._name || this._id;
    throw new OxlError(`[Entity] Could not get ${what}. A ${className} is not attached to entity '${label}'`);
  }
}

/** Class names come from other devices, so the object must not inherit any keys. */
function emptyComponents(): Components {
  return Object.create(null);
}

// The two functions mirror each other: a field written under a version condition must be read
// under the same one. The id is not among the fields.
registryInstance.register(
  Entity,
  (serializer, entity) => {
    assertSupported(serializer);
    serializer.serializeKeyAsValueTypeMap('components', entity._components, isPersisted);
    // An empty name is left out as well and comes back as null, which `name()` also returns as an
    // empty string.
    if (entity._name) serializer.serializeString('name', entity._name);
    if (serializer.version >= SerializerVersions.addedSynchronizedEntities) {
      serializer.serializeNumber('persistence', entity._persistence);
      serializer.serializeNumber('owner', entity._owner);
    }
  },
  (deserializer) => {
    assertSupported(deserializer);
    const entity = new Entity(null, 0);
    deserializer.deserializeKeyAsValueTypeMap(entity._components, 'components');
    // The components were put straight into the map, since `attach` throws without a scene.
    // Without this link they would count as detached and lose their flags' effect.
    for (const className in entity._components) entity._components[className]?._setEntity(entity);
    entity._name = deserializer.deserializeString('name', true) ?? null;
    if (deserializer.version >= SerializerVersions.addedSynchronizedEntities) {
      entity._persistence = deserializer.deserializeNumber('persistence') as PersistenceType;
      entity._owner = deserializer.deserializeNumber('owner', true) ?? null;
    } else {
      // Older data does not say how long an entity lives, so each one is treated as part of the
      // stored scene. Its owner stays null.
      entity._persistence = PersistenceType.Scene;
    }
    return entity;
  },
);

/**
 * Depends on the component being linked to its entity: an unlinked one reports false and would be
 * left out.
 */
function isPersisted(component: Component): boolean {
  return component.isPersisted();
}
