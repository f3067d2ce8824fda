import type { Matrix4, Quaternion, Vector3 } from 'three';

/** A component's state, from a scene or from JSON. Any field may be missing or null. */
export type State = Readonly<Record<string, unknown>>;

export function numberOf(value: unknown, fallback: number): number {
  return typeof value === 'number' && Number.isFinite(value) ? value : fallback;
}

export function stringOf(value: unknown): string {
  return typeof value === 'string' ? value : '';
}

export function objectOf(value: unknown): State {
  return typeof value === 'object' && value !== null ? (value as State) : EMPTY_OBJECT;
}

export function arrayOf(value: unknown): readonly unknown[] {
  return Array.isArray(value) ? value : EMPTY_ARRAY;
}

const EMPTY_OBJECT: State = {};
const EMPTY_ARRAY: readonly unknown[] = [];

export function readVector(value: unknown, fallback: number, out: Vector3): Vector3 {
  const { x, y, z } = objectOf(value);
  return out.set(numberOf(x, fallback), numberOf(y, fallback), numberOf(z, fallback));
}

function readQuaternion(value: unknown, out: Quaternion): Quaternion {
  const { x, y, z, w } = objectOf(value);
  out.set(numberOf(x, 0), numberOf(y, 0), numberOf(z, 0), numberOf(w, 1));
  return out.lengthSq() > 0 ? out.normalize() : out.identity();
}

/** Reads {position, quaternion, scale} into a matrix. */
export function readTransform(
  value: unknown,
  out: Matrix4,
  scratch: { position: Vector3; quaternion: Quaternion; scale: Vector3 },
): Matrix4 {
  const { position, quaternion, scale } = objectOf(value);
  return out.compose(
    readVector(position, 0, scratch.position),
    readQuaternion(quaternion, scratch.quaternion),
    readVector(scale, 1, scratch.scale),
  );
}
