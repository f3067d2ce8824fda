import type { EntityID, Matrix4, Vector3, ViewCastHit } from '#/runtime';
import type { RaycastHitInterface } from '../types';
import { GenericCasterRaycastTypes } from './RaycastParams';
import type { WorldcastHit } from './WorldcastHit';

/** A hit of any kind of cast. */
export class GenericCasterHit implements RaycastHitInterface {
  /** Exposes the world hit's alignment. */
  readonly _worldCastHit: WorldcastHit | null = null;
  private readonly objectHit: ViewCastHit | null = null;

  constructor(
    private readonly type: number,
    hit: ViewCastHit | WorldcastHit | null,
  ) {
    if (type === GenericCasterRaycastTypes.WorldCast) this._worldCastHit = hit as WorldcastHit;
    else if (type === GenericCasterRaycastTypes.ViewCast || type === GenericCasterRaycastTypes.PhysicsCast) {
      this.objectHit = hit as ViewCastHit;
    }
  }

  getHitPosition(out: Vector3): Vector3 {
    const hit = this.objectHit ?? this._worldCastHit;
    return hit ? out.copy(hit.point) : out.set(0, 0, 0);
  }

  getHitObjectID(): EntityID {
    return this.objectHit?.id ?? 0;
  }

  getHitType(): number {
    return this.type;
  }

  /** Distinguishes a level surface from a hit without a normal: `getHitNormal` returns straight up for both. */
  hasHitNormal(): boolean {
    return Boolean(this._worldCastHit ?? this.objectHit?.normal);
  }

  /** Straight up if the hit has no normal. */
  getHitNormal(out: Vector3): Vector3 {
    if (this._worldCastHit) return this._worldCastHit.getNormal(out);
    const normal = this.objectHit?.normal;
    return normal ? out.copy(normal) : out.set(0, 1, 0);
  }

  getHitMatrix(out: Matrix4): Matrix4 {
    return this._worldCastHit ? out.copy(this._worldCastHit.worldTransform) : out.identity();
  }
}
