import {
  type Camera,
  type Matrix4,
  Quaternion,
  Transform,
  TransformComponent,
  Vector3,
  type WorldcastResult,
} from '#/runtime';
import { OxlError } from '#/runtime/errors/OxlError';

/** The orientation of an object placed on a hit. */
export type WorldcastOrientation =
  | 'None'
  /** Aligned with the surface. */
  | 'AlignWithHit'
  /** Upright, following the camera's yaw. */
  | 'LookAtScreenXZ'
  /** Has the camera's orientation. */
  | 'Billboard';

const Z = new Vector3(0, 0, 1);
const scratchVector = new Vector3();
const scratchScale = new Vector3();
const scratchQuaternion = new Quaternion();

/** A real-world point under a screen point, and the camera at that time. */
export class WorldcastHit {
  readonly type: number;
  readonly worldTransform: Matrix4;
  readonly distance: number;
  readonly alignment: WorldcastResult['alignment'];
  readonly point: Vector3;

  constructor(
    { type, worldTransform, distance, alignment }: WorldcastResult,
    readonly camera: Camera,
  ) {
    this.type = type;
    this.worldTransform = worldTransform;
    this.distance = distance;
    this.alignment = alignment;
    this.point = new Vector3().setFromMatrixPosition(worldTransform);
  }

  getQuaternion(mode: WorldcastOrientation, out: Quaternion): Quaternion {
    switch (mode) {
      case 'None':
        return out.identity();
      case 'AlignWithHit':
        this.worldTransform.decompose(scratchVector, out, scratchScale);
        return out;
      case 'LookAtScreenXZ':
        return out.setFromUnitVectors(Z, this.camera.getForward(scratchVector).setY(0).normalize());
      case 'Billboard':
        return this.camera.getQuaternion(out);
      default:
        throw new OxlError(`[WorldcastHit] unhandled switch case for ${mode} in _makeTransform`);
    }
  }

  /** Returns the surface normal, regardless of the orientation mode. */
  getNormal(out: Vector3): Vector3 {
    return out.set(0, 1, 0).applyQuaternion(this.getQuaternion('AlignWithHit', scratchQuaternion));
  }

  /** Without a scale, `out` keeps its own. */
  getTransform(mode: WorldcastOrientation, out: Transform, scale?: Vector3 | null): Transform {
    this.getQuaternion(mode, out.quaternion);
    out.position.copy(this.point);
    if (scale) out.scale.copy(scale);
    return out;
  }

  createTransformComponent(mode: WorldcastOrientation, scale?: Vector3 | null): TransformComponent {
    return new TransformComponent({ transform: this.getTransform(mode, new Transform(), scale) });
  }
}
