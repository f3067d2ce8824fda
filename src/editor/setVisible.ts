import { type Entity, VisibleComponent } from '#/runtime';

/** Shows or hides an entity. Ignores one that is missing, removed or has no `VisibleComponent`. */
export function setVisible(entity: Entity | null | undefined, visible: boolean): void {
  entity?.tryGet(VisibleComponent)?.setVisible(visible);
}
