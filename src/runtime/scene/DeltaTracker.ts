/** A component or an asset. */
export interface Tracked {
  readonly className: string;
  _setDirtiness(isDirty: boolean): void;
}

/** Objects grouped by class name, in insertion order. */
export type Blocks<T> = Map<string, Set<T>>;

interface TrackedClass<T> {
  readonly className: string;
  readonly prototype: T;
}

/** Tracks the net additions, changes and removals of a frame. */
export class DeltaTracker<T extends Tracked> {
  _newBlocks: Blocks<T> = new Map();
  _dirtyBlocks: Blocks<T> = new Map();
  _deletedBlocks: Blocks<T> = new Map();

  _addNew(object: T): void {
    // The object may be re-added long after its dirty flag was cleared.
    object._setDirtiness(true);
    const { className } = object;
    if (this._deletedBlocks.get(className)?.delete(object)) {
      setOf(this._dirtyBlocks, className).add(object);
    } else {
      this._dirtyBlocks.get(className)?.delete(object);
      setOf(this._newBlocks, className).add(object);
    }
  }

  _addDirty(object: T): void {
    setOf(this._dirtyBlocks, object.className).add(object);
  }

  /** Returns false for an object that was added in the same frame: there is no removal to report. */
  _addDeleted(object: T): boolean {
    const { className } = object;
    this._dirtyBlocks.get(className)?.delete(object);
    if (this._newBlocks.get(className)?.delete(object)) return false;
    setOf(this._deletedBlocks, className).add(object);
    return true;
  }

  getNewOfType<C extends T>(type: TrackedClass<C>): ReadonlySet<C> {
    return ofType(this._newBlocks, type);
  }

  getDirtyOfType<C extends T>(type: TrackedClass<C>): ReadonlySet<C> {
    return ofType(this._dirtyBlocks, type);
  }

  getDeletedOfType<C extends T>(type: TrackedClass<C>): ReadonlySet<C> {
    return ofType(this._deletedBlocks, type);
  }

  // These return all classes, keyed by name. A set may be empty.

  getAllNewComponents(): Blocks<T> {
    return this._newBlocks;
  }

  getAllDirtyComponents(): Blocks<T> {
    return this._dirtyBlocks;
  }

  getAllDeletedComponents(): Blocks<T> {
    return this._deletedBlocks;
  }

  empty(): boolean {
    return this._newBlocks.size + this._dirtyBlocks.size + this._deletedBlocks.size === 0;
  }

  /** Clears the dirty flags of all tracked objects and empties the tracker. */
  clean(): void {
    clearBlocks(this._newBlocks);
    clearBlocks(this._dirtyBlocks);
    clearBlocks(this._deletedBlocks);
  }
}

function clearBlocks(blocks: Blocks<Tracked>): void {
  if (blocks.size === 0) return;
  for (const objects of blocks.values()) {
    for (const object of objects) object._setDirtiness(false);
  }
  blocks.clear();
}

const NONE: ReadonlySet<never> = new Set();

function ofType<T, C extends T>(blocks: Blocks<T>, { className }: TrackedClass<C>): ReadonlySet<C> {
  const objects: ReadonlySet<unknown> = blocks.get(className) ?? NONE;
  return objects as ReadonlySet<C>;
}

export function setOf<T>(blocks: Blocks<T>, className: string): Set<T> {
  let objects = blocks.get(className);
  if (!objects) {
    objects = new Set();
    blocks.set(className, objects);
  }
  return objects;
}
