import { Matrix4, type Quaternion, Vector3 } from 'three';

const UNIT_SCALE = new Vector3(1, 1, 1);
const X = new Vector3(1, 0, 0);
const Y = new Vector3(0, 1, 0);
const [x, y, z] = [new Vector3(), new Vector3(), new Vector3()];
const rotation = new Matrix4();

/** Like `Matrix4.decompose`, but keeps a scale of 0, which three.js turns into (1, 1, 1). */
export function decompose(matrix: Matrix4, position: Vector3, quaternion: Quaternion, scale: Vector3): void {
  matrix.decompose(position, quaternion, scale);
  if (!scale.equals(UNIT_SCALE) || matrix.determinant() !== 0) return;

  x.setFromMatrixColumn(matrix, 0);
  y.setFromMatrixColumn(matrix, 1);
  z.setFromMatrixColumn(matrix, 2);
  scale.set(x.length(), y.length(), z.length());
  if (scale.x > 0 && (scale.y > 0 || scale.z === 0)) completeBasis(x, y, z);
  else if (scale.y > 0) completeBasis(y, z, x);
  else if (scale.z > 0) completeBasis(z, x, y);
  else return;
  quaternion.setFromRotationMatrix(rotation.makeBasis(x, y, z));
}

/** Makes a right-handed orthonormal basis that keeps the direction of `a`, and of `b` unless that has collapsed. */
function completeBasis(a: Vector3, b: Vector3, c: Vector3): void {
  a.normalize();
  if (c.crossVectors(a, b).lengthSq() === 0) c.crossVectors(a, Math.abs(a.y) < 0.9 ? Y : X);
  b.crossVectors(c.normalize(), a);
}
