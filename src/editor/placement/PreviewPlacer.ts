import type { Entity } from '#/runtime';
import { ListenerManager, type Subscribable } from '../gestures/ListenerManager';
import { setVisible } from '../setVisible';
import { type CatalogItem, cloneAndPlaceEntity, type PlaceCallback } from './cloneAndPlaceEntity';

/** The base of the surface placers: a preview entity with its catalog item, and copies made from it. */
export abstract class PreviewPlacer {
  protected readonly listeners: ListenerManager;
  private item: CatalogItem = {};
  /** Whether there is anything to place. */
  canPlace = () => true;

  constructor(
    inputEmitter: Subscribable,
    protected preview: Entity | null,
    private readonly onPlace?: PlaceCallback | null,
  ) {
    this.listeners = new ListenerManager(inputEmitter);
  }

  setEntity(entity: Entity | null, item?: CatalogItem | null): void {
    setVisible(this.preview, false);
    this.preview = entity;
    if (this.listeners.isEnabled()) setVisible(entity, true);
    this.item = item ?? {};
  }

  hasBehavior(name: string): boolean {
    return this.item.behavior?.includes(name) ?? false;
  }

  /** Places a copy of the preview and returns it; null if there is nothing to place. */
  place(): Entity | null {
    if (!this.preview || !this.canPlace()) return null;
    return cloneAndPlaceEntity(this.preview, this.item.animations, this.onPlace);
  }
}
