import { type Entity, OutlineComponent } from '#/runtime';

/** Keeps up to two entities outlined, on this device only. */
export class Outlines {
  private readonly components = new WeakMap<Entity, OutlineComponent>();
  private first: Entity | null = null;
  private second: Entity | null = null;

  set(first: Entity | null, second: Entity | null): void {
    for (const previous of [this.first, this.second]) {
      if (previous !== first && previous !== second) previous?.tryDetach(OutlineComponent);
    }
    this.first = this.outline(first);
    this.second = this.outline(second);
  }

  private outline(entity: Entity | null): Entity | null {
    if (!entity?.tryGetScene()) return null;
    if (entity.has(OutlineComponent)) return entity;
    const component = this.components.get(entity) ?? new OutlineComponent();
    this.components.set(entity, component);
    entity.attach(component);
    component.setPersisted(false);
    component.setSynchronized(false);
    return entity;
  }
}
