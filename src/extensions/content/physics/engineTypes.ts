import { Box, Plane, Sphere, Vec3 } from 'cannon-es';
import { type JsonDeserializer, type JsonSerializer, registryInstance } from '#/runtime';

export { Box, Plane, Sphere, Vec3 };

export type BodyShape = Plane | Box | Sphere;

/** The engine's codes, written out because scenes store them. */
export const BodyTypes = { Dynamic: 1, Static: 2, Kinematic: 4 } as const;
export type BodyType = (typeof BodyTypes)[keyof typeof BodyTypes];

/** Writes the keys "x", "y" and "z", each after the prefix. */
export function writeVec3(serializer: JsonSerializer, { x, y, z }: Vec3, prefix = ''): void {
  serializer.serializeNumber(`${prefix}x`, x);
  serializer.serializeNumber(`${prefix}y`, y);
  serializer.serializeNumber(`${prefix}z`, z);
}

export function readVec3(deserializer: JsonDeserializer, prefix = ''): Vec3 {
  const read = (axis: string) => deserializer.deserializeNumber(prefix + axis);
  return new Vec3(read('x'), read('y'), read('z'));
}

/** Writes those of the keys that are set. */
export function writeOptionalNumbers<Key extends string>(
  serializer: JsonSerializer,
  keys: readonly Key[],
  values: Partial<Record<Key, number | null>>,
): void {
  for (const key of keys) {
    if (typeof values[key] === 'number') serializer.serializeNumber(key, values[key]);
  }
}

/** Reads those of the keys that are present. */
export function readOptionalNumbers<Key extends string>(
  deserializer: JsonDeserializer,
  keys: readonly Key[],
): Partial<Record<Key, number>> {
  const values: Partial<Record<Key, number>> = {};
  for (const key of keys) {
    const value = deserializer.deserializeNumber(key, true);
    if (value !== undefined) values[key] = value;
  }
  return values;
}

// The prefix keeps these stored names apart from those of the three.js classes.
registryInstance.register(Vec3, writeVec3, (deserializer) => readVec3(deserializer), 'CannonVec3');
registryInstance.register(
  Plane,
  () => {},
  () => new Plane(),
  'CannonPlane',
);
registryInstance.register(
  Box,
  (serializer, box) => writeVec3(serializer, box.halfExtents),
  (deserializer) => new Box(readVec3(deserializer)),
  'CannonBox',
);
registryInstance.register(
  Sphere,
  (serializer, sphere) => serializer.serializeNumber('r', sphere.radius),
  (deserializer) => new Sphere(deserializer.deserializeNumber('r')),
  'CannonSphere',
);
