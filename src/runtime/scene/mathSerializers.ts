/*
 * Registers how three.js vectors, quaternions and matrices are written and read, as a side effect
 * of being imported. Vectors and quaternions use one named number per component, while a matrix
 * uses a single array. The import must therefore run before such values are serialized through the
 * registry.
 */
import { Matrix4, Quaternion, Vector3 } from 'three';
import { registryInstance } from './serializer/SerializerRegistry';

registryInstance.register(
  Vector3,
  (serializer, { x, y, z }) => {
    serializer.serializeNumber('x', x);
    serializer.serializeNumber('y', y);
    serializer.serializeNumber('z', z);
  },
  (deserializer) =>
    new Vector3(
      deserializer.deserializeNumber('x'),
      deserializer.deserializeNumber('y'),
      deserializer.deserializeNumber('z'),
    ),
  'Vector3',
);

registryInstance.register(
  Quaternion,
  (serializer, { x, y, z, w }) => {
    serializer.serializeNumber('x', x);
    serializer.serializeNumber('y', y);
    serializer.serializeNumber('z', z);
    serializer.serializeNumber('w', w);
  },
  (deserializer) =>
    new Quaternion(
      deserializer.deserializeNumber('x'),
      deserializer.deserializeNumber('y'),
      deserializer.deserializeNumber('z'),
      deserializer.deserializeNumber('w'),
    ),
  'Quaternion',
);

/**
 * Scratch buffer shared by all matrix reads.
 */
const elements: number[] = new Array(16).fill(0);

registryInstance.register(
  Matrix4,
  (serializer, matrix) => serializer.serializeNumberArray('m', matrix.elements),
  (deserializer) => {
    // `fromArray` copies the numbers, so the next read can overwrite the buffer without changing
    // matrices returned earlier.
    deserializer.deserializeNumberArray(elements, 'm');
    return new Matrix4().fromArray(elements);
  },
  'Matrix4',
);
