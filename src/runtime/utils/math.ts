export {
  Box2,
  Box3,
  BufferGeometry as Geometry,
  Color,
  Euler,
  Matrix3,
  Matrix4,
  Plane,
  Quaternion,
  Ray,
  Spherical,
  Vector2,
  Vector3,
  Vector4,
} from 'three';

import { Ray, Vector2, Vector3 } from 'three';
import { registryInstance } from '../scene/serializer/SerializerRegistry';

/** Replaces NaN and ±Infinity with 0. */
export function fixNANs(x: number): number {
  return Number.isFinite(x) ? x : 0;
}

export function deg2rad(degrees: number): number {
  return (degrees * Math.PI) / 180;
}

export function rad2deg(radians: number): number {
  return (180 * radians) / Math.PI;
}

export function clamp(value: number, low: number, high: number): number {
  return Math.min(high, Math.max(low, value));
}

/** Easing functions. Input and output range from 0 to 1. */
export const Ease = {
  linear: (t: number) => t,
  in: (t: number) => t * t,
  out: (t: number) => t * (2 - t),
  inOut: (t: number) => (t < 0.5 ? 2 * t * t : 1 - 2 * (1 - t) * (1 - t)),
} as const;

registryInstance.register(
  Vector2,
  (serializer, vector) => {
    serializer.serializeNumber('x', vector.x);
    serializer.serializeNumber('y', vector.y);
  },
  (deserializer) => new Vector2(deserializer.deserializeNumber('x'), deserializer.deserializeNumber('y')),
  'Vector2',
);

registryInstance.register(
  Ray,
  (serializer, ray) => {
    serializer.serializeNonPrimitive('origin', ray.origin);
    serializer.serializeNonPrimitive('dir', ray.direction);
  },
  (deserializer) =>
    new Ray(
      deserializer.deserializeNonPrimitive('origin', Vector3),
      deserializer.deserializeNonPrimitive('dir', Vector3),
    ),
  'Ray',
);
