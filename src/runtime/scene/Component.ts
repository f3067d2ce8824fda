import { OxlError } from '../errors/OxlError';
import type { Entity } from './Entity';
import type { Scene } from './Scene';
import { type ActorNumber, ComponentFilterMasks, PersistenceType } from './types';

/** A component class. `className` identifies it in stored scenes, on other devices and in the native view. */
export type ComponentClass<C extends Component = Component> = (abstract new (
  ...args: never[]
) => C) & {
  readonly className: string;
  /** The state fields with their default values. */
  readonly schema?: object;
};

/** One aspect of an entity, as a plain state object that changes only through the methods below. */
export abstract class Component<State extends object = object> {
  _state: State;
  /** Whether this frame's delta already lists it. */
  _isDirty = true;
  _entity: Entity | null = null;
  _flags: number = ComponentFilterMasks.Persisted;
  /** `LocalChanges` bits, cleared when the changes are collected and at the end of the frame. */
  _localChanges = 0;

  constructor(state: State) {
    if (this.constructor === Component) {
      throw new OxlError(
        'Cannot instantiate new instances of Component. Only dervied classes of Component can be instantiated',
      );
    }
    this._state = state;
  }

  get className(): string {
    return (this.constructor as unknown as ComponentClass).className;
  }

  entity(): Entity {
    if (!this._entity) {
      throw new OxlError(`[${this.className}] Could not get entity, component is not attached to an entity.`);
    }
    return this._entity;
  }

  scene(): Scene {
    if (!this._entity) {
      throw new OxlError(`[${this.className}] Could not get scene. component is not attached to an entity.`);
    }
    return this._entity.scene();
  }

  isAttached(): boolean {
    return this._entity !== null;
  }

  detach(): void {
    if (!this.tryDetach()) {
      throw new OxlError(
        `[${this.className}] Could not detached self from entity. It is not attached to an entity`,
      );
    }
  }

  tryDetach(): boolean {
    if (!this._entity) return false;
    this._entity.detachInstance(this);
    return true;
  }

  isDirty(): boolean {
    return this._isDirty;
  }

  /** Notifies the scene that the state has changed. */
  setDirty(): void {
    const scene = this._entity?._scene;
    if (!scene) return;
    scene._addDirtyComponent(this);
    this._onSetDirty();
  }

  /** Makes a change that is not sent to the other devices. */
  _changeHere(change: (component: this) => void): void {
    const { _localChanges } = this;
    change(this);
    this._localChanges = _localChanges;
  }

  /** The actor number of the entity's owner, -1 when detached. */
  owner(): ActorNumber | null {
    return this._entity ? this._entity.owner() : -1;
  }

  /** Whether the entity belongs to this device. */
  isOwned(): boolean {
    return this._entity !== null && this._entity.owner() === this._entity.tryGetScene()?._actorNumber;
  }

  isPersisted(): boolean {
    return this._hasFlag(ComponentFilterMasks.Persisted);
  }

  /** What is stored with the scene is always synchronized, or one device's save would undo another's changes. */
  isSynchronized(): boolean {
    return (
      this._hasFlag(ComponentFilterMasks.Synchronized) ||
      (this.isPersisted() && this._entity?._persistence === PersistenceType.Scene)
    );
  }

  setPersisted(value: boolean): void {
    this._setFlag(ComponentFilterMasks.Persisted, value);
  }

  setSynchronized(value: boolean): void {
    this._setFlag(ComponentFilterMasks.Synchronized, value);
  }

  makeSynchronized(): void {
    this.setSynchronized(true);
  }

  makeDesynchronized(): void {
    this.setSynchronized(false);
  }

  /** Returns the read-only state. */
  state(): Readonly<State> {
    return this._state;
  }

  /** Assigns the fields that differ. Objects and vectors are compared by reference. */
  setState(partial: Partial<State>): void {
    let hasChanged = false;
    for (const field in partial) {
      const value = partial[field] as State[typeof field];
      if (this._state[field] === value) continue;
      this._state[field] = value;
      hasChanged = true;
    }
    if (hasChanged) this.setDirty();
  }

  /** Marks the component dirty and returns the state for in-place mutation during this frame. */
  getMutableState(): State {
    this.setDirty();
    return this._state;
  }

  /** Applies a change made by another device. */
  applySync(partial: Partial<State>, flags: number): void {
    Object.assign(this._state, partial);
    this._flags = flags;
    this.setDirty();
    this._localChanges = 0;
  }

  _setDirtiness(isDirty: boolean): void {
    this._isDirty = isDirty;
    if (!isDirty) this._localChanges = 0;
  }

  _setEntity(entity: Entity | null): void {
    if (entity && this._entity) {
      throw new OxlError(
        `[${this.className}] Could not set the entity because an entity has already been set on this component`,
      );
    }
    if (!entity && !this._entity) {
      throw new OxlError(
        `[${this.className}] Could not set the entity to null, becuase the entity on this component is already set null`,
      );
    }
    this._entity = entity;
  }

  /** False whenever the component is detached. */
  _hasFlag(mask: number): boolean {
    return this._entity !== null && (this._flags & mask) !== 0;
  }

  _setFlag(mask: number, value: boolean): void {
    this._flags = value ? this._flags | mask : this._flags & ~mask;
  }

  /** Subclass hook: called after each change while in a scene. */
  _onSetDirty(): void {}

  /** Subclass hooks: called when the scene indexes the component and when it drops it. */
  _onEnterScene(_scene: Scene): void {}
  _onLeaveScene(_scene: Scene): void {}
}
