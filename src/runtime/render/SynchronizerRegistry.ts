/*
 * Forwards the changes collected by a scene to the synchronizer registered for each component
 * class. A class has at most one synchronizer, and `update` asks the scene's delta for the new,
 * dirty and deleted components of every registered class. It does not reset that delta, which is
 * left to the caller.
 */
import { OxlError } from '../errors/OxlError';
import type { Component, ComponentClass } from '../scene/Component';
import type { Scene } from '../scene/Scene';

/** Keeps a view in sync with one component class. */
export interface ViewSynchronizer<C extends Component = Component> {
  onNew(component: C): Promise<unknown>;
  onDirty(component: C): Promise<unknown>;
  onDeleted(component: C): Promise<unknown>;
  /** Called once per update with the scene time. */
  onTimeTick?(time: number): Promise<unknown>;
}

/** Dispatches component changes to a view's synchronizers. */
export class SynchronizerRegistry {
  private readonly synchronizers = new Map<ComponentClass, ViewSynchronizer>();

  register<C extends Component>(componentType: ComponentClass<C>, synchronizer: ViewSynchronizer<C>): void {
    if (this.synchronizers.has(componentType)) {
      throw new OxlError('Synchronizer for type already registered', { componentType });
    }
    this.synchronizers.set(componentType, synchronizer as ViewSynchronizer);
  }

  unregister<C extends Component>(componentType: ComponentClass<C>, expected: ViewSynchronizer<C>): void {
    const actual = this.synchronizers.get(componentType);
    // Also throws when nothing is registered. Comparing instances keeps one owner from removing a
    // synchronizer that another has registered for the class.
    if (actual !== expected) {
      throw new OxlError('Synchronizer for type mismatch during unregister', { actual, expected });
    }
    this.synchronizers.delete(componentType);
  }

  /** Reads the delta synchronously and settles once all started work has settled. */
  async update(scene: Scene): Promise<void> {
    const delta = scene.delta();
    const work: Promise<unknown>[] = [];
    // Within a class, callbacks start in the order new, dirty, deleted, tick, and none waits for
    // the one before it to finish. Classes are visited in the order they were registered.
    for (const [type, synchronizer] of this.synchronizers) {
      for (const component of delta.getNewComponentsOfType(type)) work.push(synchronizer.onNew(component));
      for (const component of delta.getDirtyComponentsOfType(type))
        work.push(synchronizer.onDirty(component));
      for (const component of delta.getDeletedComponentsOfType(type)) {
        work.push(synchronizer.onDeleted(component));
      }
      if (synchronizer.onTimeTick) work.push(synchronizer.onTimeTick(scene.time()));
    }
    if (work.length > 0) await Promise.all(work);
  }
}
