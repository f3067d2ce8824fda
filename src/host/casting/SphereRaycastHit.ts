import { type Entity, type EntityID, type Matrix4, Transform, type Vector3 } from '#/runtime';
import type { RaycastHitInterface } from '../types';

/** A hit on an entity's proxy sphere. Its position is the centre, not a surface point. */
export class SphereRaycastHit implements RaycastHitInterface {
  private readonly entityID: EntityID;
  private readonly worldTransform: Transform;

  constructor(entity: Entity) {
    this.entityID = entity.id();
    this.worldTransform = entity.transform().getWorldTransform(new Transform());
  }

  getHitObjectID(): EntityID {
    return this.entityID;
  }

  /** Matches none of the caster's hit types. */
  getHitType(): number {
    return 0;
  }

  getHitPosition(out: Vector3): Vector3 {
    return out.copy(this.worldTransform.position);
  }

  getHitNormal(out: Vector3): Vector3 {
    return this.worldTransform.getForward(out);
  }

  getHitMatrix(out: Matrix4): Matrix4 {
    return this.worldTransform.getMatrix(out);
  }
}
