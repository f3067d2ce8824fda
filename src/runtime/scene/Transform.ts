/*
 * Bundles a position, rotation and scale into one mutable value that is read, written and compared
 * as a unit. Setters and the `from…` factories write into the three existing objects instead of
 * replacing them, so references held to those objects stay current. Matrices come in through
 * `decompose` and go out through `compose`, and direction getters rotate a unit axis into a vector
 * that the caller supplies. The registration at the end stores the parts as nested objects,
 * relying on the vector and quaternion serializers that the side-effect import of
 * `mathSerializers` registers.
 */
import { type Matrix4, Quaternion, Vector3 } from 'three';
import { decompose } from './decompose';
import './mathSerializers';
import { registryInstance } from './serializer/SerializerRegistry';

interface Pose {
  position: Vector3;
  quaternion: Quaternion;
  scale: Vector3;
}

/** A position, rotation and scale. In local space, forward is (0, 0, -1), right is (1, 0, 0) and up is (0, 1, 0). */
export class Transform implements Pose {
  static readonly className = 'Transform';

  readonly position: Vector3;
  readonly quaternion: Quaternion;
  readonly scale: Vector3;

  /** Keeps references to the three objects; they are not copied. */
  constructor(pose?: Pose) {
    // A given pose is adopted by reference, so later changes to this transform also change the
    // caller's objects. Use `clone` or `copy` when the two must stay independent.
    this.position = pose ? pose.position : new Vector3();
    this.quaternion = pose ? pose.quaternion : new Quaternion();
    this.scale = pose ? pose.scale : new Vector3(1, 1, 1);
  }

  static fromPosition(position: Vector3): Transform {
    const transform = new Transform();
    transform.position.copy(position);
    return transform;
  }

  static fromQuaternion(quaternion: Quaternion): Transform {
    const transform = new Transform();
    transform.quaternion.copy(quaternion);
    return transform;
  }

  static fromScale(scale: Vector3): Transform {
    const transform = new Transform();
    transform.scale.copy(scale);
    return transform;
  }

  static fromUniformScale(scale: number): Transform {
    const transform = new Transform();
    transform.scale.setScalar(scale);
    return transform;
  }

  static fromMatrix(matrix: Matrix4): Transform {
    return new Transform().setMatrix(matrix);
  }

  identity(): this {
    this.position.set(0, 0, 0);
    this.quaternion.identity();
    this.scale.set(1, 1, 1);
    return this;
  }

  copy(other: Pose): this {
    this.position.copy(other.position);
    this.quaternion.copy(other.quaternion);
    this.scale.copy(other.scale);
    return this;
  }

  clone(): Transform {
    return new Transform().copy(this);
  }

  /** Exact comparison, without tolerance. */
  equals(other: Pose): boolean {
    // Compares components, not the rotation they describe: a quaternion and its negation turn a
    // vector alike but count as different. A pose containing NaN does not even equal itself.
    return (
      this.position.equals(other.position) &&
      this.quaternion.equals(other.quaternion) &&
      this.scale.equals(other.scale)
    );
  }

  setMatrix(matrix: Matrix4): this {
    // Fills the three existing objects in place. A matrix with a zero-length axis keeps that 0 in
    // `scale` rather than becoming (1, 1, 1).
    decompose(matrix, this.position, this.quaternion, this.scale);
    return this;
  }

  getMatrix(out: Matrix4): Matrix4 {
    return out.compose(this.position, this.quaternion, this.scale);
  }

  getForward(out: Vector3): Vector3 {
    return out.set(0, 0, -1).applyQuaternion(this.quaternion);
  }

  getRight(out: Vector3): Vector3 {
    return out.set(1, 0, 0).applyQuaternion(this.quaternion);
  }

  getUp(out: Vector3): Vector3 {
    return out.set(0, 1, 0).applyQuaternion(this.quaternion);
  }

  /** Returns an error message, or null if it is valid. */
  validate(): string | null {
    const { position, scale, quaternion } = this;
    const parts = { position, scale, quaternion };
    // All parts are checked for presence before any number is read, because `Reflect.get` throws
    // on a missing part. A missing scale is therefore reported ahead of a NaN position.
    for (const [name, part] of Object.entries(parts)) {
      if (!part) return `[Transform] invalid transform, ${name} is ${part}`;
    }
    for (const [name, part] of Object.entries(parts)) {
      // The type test also catches absent axes. Infinity passes.
      const values = Array.from(name === 'quaternion' ? 'xyzw' : 'xyz', (axis) => Reflect.get(part, axis));
      if (values.some((value) => typeof value !== 'number' || Number.isNaN(value))) {
        // JSON writes NaN as null, so a NaN x in a position appears here as `"x":null`.
        return `[Transform] invalid transform, ${name} has NaN values: ${JSON.stringify(part)}`;
      }
    }
    return null;
  }

  /** `Quaternion.toJSON` would give an array instead of named fields. */
  toJSON() {
    const { position, quaternion, scale } = this;
    const { x, y, z, w } = quaternion;
    return { position, quaternion: { x, y, z, w }, scale };
  }
}

registryInstance.register(
  Transform,
  (serializer, { position, quaternion, scale }) => {
    serializer.serializeNonPrimitive('position', position);
    serializer.serializeNonPrimitive('quaternion', quaternion);
    serializer.serializeNonPrimitive('scale', scale);
  },
  (deserializer) =>
    new Transform({
      position: deserializer.deserializeNonPrimitive('position', Vector3),
      quaternion: deserializer.deserializeNonPrimitive('quaternion', Quaternion),
      scale: deserializer.deserializeNonPrimitive('scale', Vector3),
    }),
);
