import { InstancedMesh, Matrix3, Matrix4, type Ray, Raycaster } from 'three';
import type { RenderScene } from '#/renderer/RenderScene';
import type { ViewCastHit } from '#/runtime';

/** The collision mesh is simplified, so an object that lies on the place may be this far behind it, in metres. */
const TOLERANCE = 0.1;

const raycaster = new Raycaster();
const matrix = new Matrix4();
const normalMatrix = new Matrix3();

/** Returns the rendered entities along a ray, nearest first, except those that the place occludes. */
export function castView(
  ray: Ray,
  scene: RenderScene,
  place: { distanceAlong(ray: Ray): number },
): ViewCastHit[] {
  raycaster.ray.copy(ray);
  const found = scene.raycast(raycaster);
  const limit = found.length > 0 ? place.distanceAlong(ray) + TOLERANCE : 0;
  const hits: ViewCastHit[] = [];
  for (const { object, distance, point, face, instanceId } of found) {
    const id = scene.entityOf(object);
    const ignoresDepth = !Array.isArray(object.material) && !object.material.depthTest;
    if (id === undefined || (distance > limit && !ignoresDepth)) continue;
    if (object instanceof InstancedMesh) object.getMatrixAt(instanceId ?? 0, matrix);
    else matrix.identity();
    normalMatrix.getNormalMatrix(matrix.premultiply(object.matrixWorld));
    hits.push({ id, point, normal: face?.normal.clone().applyNormalMatrix(normalMatrix) });
  }
  return hits;
}
