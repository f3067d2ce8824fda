/*
 * Cuts a smooth curve through the points into pieces of equal arc length. Each piece carries its
 * end points, end tangents and thickness for the Hermite blend in the stroke shader.
 */
import { CatmullRomCurve3 } from 'three';
import { Transform, type Vector3 } from '#/runtime';

/** Splits a stroke through the points into segments, one per instance. */
export function strokeSegments(points: Vector3[], count: number) {
  const curve = new CatmullRomCurve3(points);
  return Array.from({ length: count }, (_, i) => {
    const [from, to] = [i / count, (i + 1) / count];
    const [p0, p1] = [curve.getPointAt(from), curve.getPointAt(to)];
    // The shader's parameter runs from 0 to 1 over a segment, so the unit tangents are scaled to
    // the segment's length.
    const length = p0.distanceTo(p1);
    // Thins both ends of the stroke over three segments: with a count of 60 the values are 0, 1/3,
    // 2/3 and then 1 until 57, falling back to 0 at 60.
    const taper = (end: number) => Math.min(1, end / 3, (count - end) / 3);
    // The transform must sit at p1, because the shader subtracts p1 to get back to the tube's own
    // coordinates.
    return {
      transform: Transform.fromPosition(p1),
      uniforms: {
        p0,
        p1,
        f0: curve.getTangentAt(from).multiplyScalar(length),
        f1: curve.getTangentAt(to).multiplyScalar(length),
        thick: { x: taper(i), y: taper(i + 1) },
      },
    };
  });
}
