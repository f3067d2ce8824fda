import { type Entity, Transform, Vector3 } from '#/runtime';

const world = new Transform();

/** Follows the point at which an entity was grabbed as the entity moves and scales. It ignores rotation. */
export class EntityHitPointTracker {
  private readonly point = new Vector3();
  private readonly offset = new Vector3();
  private readonly startScale = new Vector3();
  private entity: Entity | null = null;

  /** Does nothing while an entity is being tracked. */
  start(point: Vector3, entity: Entity): void {
    if (this.entity) return;
    this.entity = entity;
    const { position, scale } = entity.transform().getWorldTransform(world);
    this.offset.subVectors(point, position);
    this.point.copy(point);
    this.startScale.copy(scale);
  }

  updateTrackedPosition(): void {
    if (!this.entity?.tryGetScene()) return;
    const { position, scale } = this.entity.transform().getWorldTransform(world);
    this.point.subVectors(scale, this.startScale).addScalar(1).multiply(this.offset).add(position);
  }

  /** Returns the live world point. */
  trackedPosition(): Vector3 {
    return this.point;
  }

  end(): void {
    this.entity = null;
  }
}
