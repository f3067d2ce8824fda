import { Matrix4, type Quaternion, type Vector3 } from 'three';
import { Transform } from '../scene/Transform';

const scratchMatrix = new Matrix4();

/** The current view's pose and projection. Screen coordinates range from -1 to 1, y up. */
export class Camera {
  private readonly worldTransform = new Transform();
  private worldMatrix!: Matrix4;

  /** Both matrices are stored by reference. */
  constructor(
    worldMatrix = new Matrix4(),
    private projectionMatrix = new Matrix4(),
  ) {
    this.setWorldMatrix(worldMatrix);
  }

  getPosition(out: Vector3): Vector3 {
    return out.copy(this.worldTransform.position);
  }

  getQuaternion(out: Quaternion): Quaternion {
    return out.copy(this.worldTransform.quaternion);
  }

  getForward(out: Vector3): Vector3 {
    return this.worldTransform.getForward(out);
  }

  getUp(out: Vector3): Vector3 {
    return this.worldTransform.getUp(out);
  }

  getRight(out: Vector3): Vector3 {
    return this.worldTransform.getRight(out);
  }

  getTransform(out: Transform): Transform {
    return out.copy(this.worldTransform);
  }

  getWorldMatrix(): Matrix4 {
    return this.worldMatrix;
  }

  /** Decomposed immediately; call again after changing the matrix. */
  setWorldMatrix(matrix: Matrix4): void {
    this.worldMatrix = matrix;
    this.worldTransform.setMatrix(matrix);
  }

  getProjectionMatrix(): Matrix4 {
    return this.projectionMatrix;
  }

  setProjectionMatrix(matrix: Matrix4): void {
    this.projectionMatrix = matrix;
  }

  /** Converts a point from screen to world coordinates, in place. */
  unproject(point: Vector3): Vector3 {
    scratchMatrix.copy(this.projectionMatrix).invert().premultiply(this.worldMatrix);
    return point.applyMatrix4(scratchMatrix);
  }

  /** Converts a point from world to screen coordinates, in place. */
  project(point: Vector3): Vector3 {
    scratchMatrix.copy(this.worldMatrix).invert().premultiply(this.projectionMatrix);
    return point.applyMatrix4(scratchMatrix);
  }
}
