import { DoubleSide, Ray, Vector3 } from 'three';
import { MeshBVH } from 'three-mesh-bvh';
import { spherePoint, times } from '../kit/math';
import { Shape } from '../kit/Shape';

const DIRECTIONS = times(48, (i) => new Vector3(...spherePoint(i, 48)));
const STRENGTH = 0.62;
const SOLID = new Set(['gloss', 'matt', 'metal', 'leaf']);

/** Returns a function that darkens a part of `model` in its hollows and, given a floor height, at its foot. */
export function occlusion(model: Shape, floor?: number): (part: Shape) => Shape {
  const solid = new Shape(model.pieces.filter((piece) => SOLID.has(piece.finish)));
  if (!solid.pieces.length) return (part) => part;
  const tree = new MeshBVH(solid.merged());
  const { size } = model;
  const maxDistance = size * 0.22;
  const ray = new Ray();

  const light = (position: Vector3, normal: Vector3) => {
    // Starting above the decals keeps them from shading what they lie on.
    ray.origin.copy(position).addScaledVector(normal, size * 0.018);
    let [blocked, total] = [0, 0];
    for (const direction of DIRECTIONS) {
      const weight = direction.dot(normal);
      if (weight <= 0) continue;
      ray.direction.copy(direction);
      const hit = tree.raycastFirst(ray, DoubleSide, 0, maxDistance);
      const toFloor =
        floor !== undefined && direction.y < 0
          ? Math.max(0, ray.origin.y - floor) / -direction.y
          : maxDistance;
      // A buried vertex sees only back faces; at full strength it would smear across its large triangles.
      const isBuried = hit?.face && hit.face.normal.dot(direction) > 0;
      blocked +=
        weight * (isBuried ? 0.4 : 1 - Math.min(hit?.distance ?? maxDistance, toFloor) / maxDistance);
      total += weight;
    }
    return 1 - (STRENGTH * blocked) / total;
  };

  return (part) =>
    new Shape(
      part.at(0, 0).pieces.map((piece) => {
        if (!SOLID.has(piece.finish)) return piece;
        const { position, normal, color } = piece.geometry.attributes;
        for (let i = 0; position && normal && color && i < position.count; i++) {
          const facing = new Vector3().fromBufferAttribute(normal, i);
          if (piece.finish === 'leaf' && facing.y < 0) facing.negate();
          const shade = light(new Vector3().fromBufferAttribute(position, i), facing);
          color.setXYZ(i, color.getX(i) * shade, color.getY(i) * shade, color.getZ(i) * shade);
        }
        return piece;
      }),
    );
}
