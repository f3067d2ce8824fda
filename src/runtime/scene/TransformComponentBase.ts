import type { Matrix4, Quaternion, Vector3 } from 'three';
import { OxlError } from '../errors/OxlError';
import { Component } from './Component';
import type { Transform } from './Transform';
import type { EntityID } from './types';

export interface TransformState {
  /** Relative to the parent, or to the scene if there is none. */
  transform: Transform;
  parent: EntityID | null;
  /** The coordinate system that the entity represents. */
  coordinateSystem: string | null;
}

/** The pose of an entity relative to its parent. Setting the current value does not mark it dirty. */
export abstract class TransformComponentBase extends Component<TransformState> {
  constructor(state: TransformState) {
    super(state);
    if (this.constructor === TransformComponentBase) {
      throw new OxlError(
        'Cannot instantiate new instance of TransformComponentBase. Only TransformComponent can be instantiated',
      );
    }
  }

  getTransform(out: Transform): Transform {
    return out.copy(this._state.transform);
  }

  setTransform(transform: Transform): void {
    if (!this._state.transform.equals(transform)) this.getMutableState().transform.copy(transform);
  }

  getPosition(out: Vector3): Vector3 {
    return out.copy(this._state.transform.position);
  }

  setPosition(position: Vector3): void {
    if (this._state.transform.position.equals(position)) return;
    this.getMutableState().transform.position.copy(position);
  }

  getScale(out: Vector3): Vector3 {
    return out.copy(this._state.transform.scale);
  }

  /** A number scales uniformly. */
  setScale(scale: number | Vector3): void {
    const { x, y, z } = typeof scale === 'number' ? { x: scale, y: scale, z: scale } : scale;
    const current = this._state.transform.scale;
    if (current.x === x && current.y === y && current.z === z) return;
    this.getMutableState().transform.scale.set(x, y, z);
  }

  getOrientation(out: Quaternion): Quaternion {
    return out.copy(this._state.transform.quaternion);
  }

  setOrientation(quaternion: Quaternion): void {
    if (this._state.transform.quaternion.equals(quaternion)) return;
    this.getMutableState().transform.quaternion.copy(quaternion);
  }

  getMatrix(out: Matrix4): Matrix4 {
    return this._state.transform.getMatrix(out);
  }

  setMatrix(matrix: Matrix4): void {
    this.getMutableState().transform.setMatrix(matrix);
  }

  getParentID(): EntityID | null {
    return this._state.parent;
  }

  /** Keeps the local pose, which is then relative to the new parent. */
  setParentID(parent: EntityID | null): void {
    this.setState({ parent });
  }
}
