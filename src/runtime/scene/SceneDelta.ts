import { OxlError } from '../errors/OxlError';
import type { Component, ComponentClass } from './Component';
import { type Blocks, DeltaTracker, setOf } from './DeltaTracker';
import type { Stamp } from './EditStamps';
import type { Entity } from './Entity';
import { registryInstance } from './serializer/SerializerRegistry';
import type { EntityID } from './types';

/** Where a detached component was attached. */
export interface DeletedContext {
  entityID: EntityID;
  /** Whether this device owned the entity. */
  owned: boolean;
  synchronized: boolean;
  component: Component;
}

/** The changes of a scene's components in one frame. Valid for that frame only. */
export class SceneDelta extends DeltaTracker<Component> {
  static readonly className = 'SceneDelta';

  /** The components detached from each entity, by class name. */
  private readonly _deletedComponents = new Map<EntityID, Map<string, Component>>();
  private readonly _deletedContext = new Map<Component, DeletedContext>();
  /**
   * Synchronized components detached from this device's entities. Unlike the deleted blocks, this is not reduced to
   * the net change: a component that a peer attached earlier in the frame still has to be removed on the other
   * devices.
   */
  readonly _sharedDetaches: Array<{ entity: Entity; className: string }> = [];
  /** This device's synchronized entities that were removed as a whole. */
  readonly _sharedRemovals: EntityID[] = [];
  /** Entities that this device has made part of the stored scene. */
  readonly _newlyShared: Entity[] = [];
  /** When the first change was made that has not been collected for the room, or 0. */
  _changedAt: Stamp = 0;

  getNewComponentsOfType<C extends Component>(type: ComponentClass<C>): ReadonlySet<C> {
    return this.getNewOfType(type);
  }

  getDirtyComponentsOfType<C extends Component>(type: ComponentClass<C>): ReadonlySet<C> {
    return this.getDirtyOfType(type);
  }

  getDeletedComponentsOfType<C extends Component>(type: ComponentClass<C>): ReadonlySet<C> {
    return this.getDeletedOfType(type);
  }

  _addNewComponent(component: Component): void {
    const { className } = component;
    const detached = this._deletedComponents.get(component.entity().id());
    const previous = detached?.get(className);
    if (detached && previous) {
      // A component replaced within a frame is reported as changed.
      detached.delete(className);
      this._deletedBlocks.get(className)?.delete(previous);
      this._deletedContext.delete(previous);
      component._setDirtiness(true);
      this._addDirty(component);
    } else if (this._deletedContext.has(component)) {
      // Moved here from another entity, whose removal is still reported.
      component._setDirtiness(true);
      setOf(this._newBlocks, className).add(component);
    } else {
      this._addNew(component);
    }
  }

  _addDirtyComponent(component: Component): void {
    this._addDirty(component);
  }

  _addDeletedComponent(context: DeletedContext): void {
    const { entityID, component } = context;
    if (!this._addDeleted(component)) return;
    let detached = this._deletedComponents.get(entityID);
    if (!detached) {
      detached = new Map();
      this._deletedComponents.set(entityID, detached);
    }
    detached.set(component.className, component);
    this._deletedContext.set(component, context);
  }

  /** Iterates in removal order. */
  forEachDeletedContext(visit: (context: DeletedContext) => void): void {
    for (const context of this._deletedContext.values()) visit(context);
  }

  forEachDeletedContextOfType(type: ComponentClass, visit: (context: DeletedContext) => void): void {
    for (const component of this._deletedBlocks.get(type.className) ?? []) {
      const context = this._deletedContext.get(component);
      if (!context) throw new OxlError(`Unable to get DeletedContext for ${type.className}`);
      visit(context);
    }
  }

  /** Merges another delta into this one. */
  addSceneDelta(other: SceneDelta, accept: (component: Component) => boolean = () => true): void {
    forEachOf(other._newBlocks, (component) => {
      if (accept(component)) this._addNewComponent(component);
    });
    forEachOf(other._deletedBlocks, (component) => {
      if (!accept(component)) return;
      const context = other._deletedContext.get(component);
      if (!context) {
        throw new OxlError(
          'Unsupported Feature: Cannot detach a component \n            from an Entity and attach it to a different Entity on the same frame',
        );
      }
      this._addDeletedComponent(context);
    });
    forEachOf(other._dirtyBlocks, (component) => {
      if (accept(component)) this._addDirtyComponent(component);
    });
  }

  /** Prevents the changes made so far in this frame from being sent to the room. */
  _forgetLocalChanges(): void {
    for (const blocks of [this._newBlocks, this._dirtyBlocks]) {
      forEachOf(blocks, (component) => {
        component._localChanges = 0;
      });
    }
    this._markCollected();
  }

  /** Call when the changes are in a batch for the room. */
  _markCollected(): void {
    this._changedAt = 0;
    this._newlyShared.length = 0;
    this._forgetLocalDeletions();
  }

  _forgetLocalDeletions(): void {
    this._sharedDetaches.length = 0;
    this._sharedRemovals.length = 0;
  }

  override empty(): boolean {
    const { _sharedRemovals, _newlyShared } = this;
    return super.empty() && _sharedRemovals.length + _newlyShared.length === 0;
  }

  override clean(): void {
    super.clean();
    this._newlyShared.length = 0;
    this._forgetLocalDeletions();
    this._deletedComponents.clear();
    this._deletedContext.clear();
  }

  override toString(): string {
    const [added, changed, removed] = [this._newBlocks, this._dirtyBlocks, this._deletedBlocks].map(count);
    return `new(${added}), dirty(${changed}), deleted(${removed})`;
  }
}

function forEachOf(blocks: Blocks<Component>, visit: (component: Component) => void): void {
  for (const components of blocks.values()) components.forEach(visit);
}

function count(blocks: Blocks<Component>): number {
  let total = 0;
  for (const components of blocks.values()) total += components.size;
  return total;
}

registryInstance.register(
  SceneDelta,
  (serializer, delta) => {
    serializer.serializeNonPrimitive('new', delta._newBlocks);
    serializer.serializeNonPrimitive('deleted', delta._deletedBlocks);
    serializer.serializeNonPrimitive('dirty', delta._dirtyBlocks);
  },
  (deserializer) => {
    const delta = new SceneDelta();
    delta._newBlocks = deserializer.deserializeNonPrimitive<Blocks<Component>>('new', Map);
    delta._deletedBlocks = deserializer.deserializeNonPrimitive<Blocks<Component>>('deleted', Map);
    delta._dirtyBlocks = deserializer.deserializeNonPrimitive<Blocks<Component>>('dirty', Map);
    return delta;
  },
);
