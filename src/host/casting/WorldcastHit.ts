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

/** How something that is placed on a hit is turned. */
export type WorldcastOrientation =
  | 'None'
  /** Stands on the surface. */
  | 'AlignWithHit'
  /** Upright, turned with the camera. */
  | 'LookAtScreenXZ'
  /** Turned exactly like the camera. */
  | 'Billboard';

const Z = new Vector3(0, 0, 1);
const scratchVector = new Vector3();
const scratchScale = new Vector3();
const scratchQuaternion = new Quaternion();

/** A point of the real world under a point of the screen, and the camera that saw it. */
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

  /** Of the surface, whatever is placed on it. */
  getNormal(out: Vector3): Vector3 {
    return out.set(0, 1, 0).applyQuaternion(this.getQuaternion('AlignWithHit', scratchQuaternion));
  }

  /** Without a scale, that of `out` stays. */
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
