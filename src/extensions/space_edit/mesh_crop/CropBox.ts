import { Box3, Matrix4, Ray, Transform, Vector3 } from '#/runtime';

export interface BoxFace {
  /** 1, 2 or 3 for the box's x, y or z axis. */
  directionIndex: number;
  /** 0 to 5 for +x, -x, +y, -y, +z and -z. */
  sideIndex: number;
  /** In the box's own frame. */
  normal: Vector3;
}

const UNIT_BOX = new Box3(new Vector3(-0.5, -0.5, -0.5), new Vector3(0.5, 0.5, 0.5));

const localRay = new Ray();
const localHit = new Vector3();

/** The crop's shape: the unit cube under a transform. Rays hit it only from outside. */
export class CropBox {
  private readonly transform = new Transform();
  private readonly matrix = new Matrix4();
  private readonly inverse = new Matrix4();

  constructor(transform: Transform) {
    this.setTransform(transform);
  }

  kind(): 'BOX' {
    return 'BOX';
  }

  setTransform(transform: Transform): void {
    this.transform.copy(transform).getMatrix(this.matrix);
    this.inverse.copy(this.matrix).invert();
  }

  getTransform(out: Transform): Transform {
    return out.copy(this.transform);
  }

  /** Converts a world point to the unit cube's frame, in place. */
  worldToLocal(point: Vector3): Vector3 {
    return point.applyMatrix4(this.inverse);
  }

  localToWorld(point: Vector3): Vector3 {
    return point.applyMatrix4(this.matrix);
  }

  intersectsRay(ray: Ray): boolean {
    return this.getLocalHit(ray) !== null;
  }

  faceIntersectsRay(ray: Ray): BoxFace | null {
    const hit = this.getLocalHit(ray)?.toArray();
    if (!hit) return null;
    const distances = hit.map(Math.abs);
    const axis = distances.indexOf(Math.max(...distances));
    const isNegative = localHit.getComponent(axis) < 0;
    return {
      directionIndex: axis + 1,
      sideIndex: axis * 2 + Number(isNegative),
      normal: new Vector3().setComponent(axis, isNegative ? -1 : 1),
    };
  }

  /** Leaves `out` unchanged on a miss. */
  maybeGetHitPoint(ray: Ray, out: Vector3): boolean {
    const hit = this.getLocalHit(ray);
    if (hit) this.localToWorld(out.copy(hit));
    return hit !== null;
  }

  private getLocalHit(ray: Ray): Vector3 | null {
    localRay.copy(ray).applyMatrix4(this.inverse);
    return UNIT_BOX.containsPoint(localRay.origin) ? null : localRay.intersectBox(UNIT_BOX, localHit);
  }
}
