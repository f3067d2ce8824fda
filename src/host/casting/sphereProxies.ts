import type { ViewCastHit } from '#/runtime';
import { type Entity, type Ray, type Scene, Transform, TransformComponent, Vector3 } from '#/runtime';
import type { RaycastHitInterface } from '../types';
import { SphereProxyGeometryComponent } from './SphereProxyGeometryComponent';
import { SphereRaycastHit } from './SphereRaycastHit';

const worldTransform = new Transform();
const closestPoint = new Vector3();
const position = new Vector3();
const otherPosition = new Vector3();

/** Returns the squared distance along the ray to its closest approach to an entity's sphere, or null on a miss. */
export function distanceSqToSphere(entity: Entity, ray: Ray): number | null {
  const proxy = entity.tryGet(SphereProxyGeometryComponent);
  const transform = entity.tryGet(TransformComponent);
  if (!proxy || !transform) return null;
  const { position: center, scale } = transform.getWorldTransform(worldTransform);
  ray.closestPointToPoint(center, closestPoint);
  if (closestPoint.distanceTo(center) >= proxy.state().radius * scale.x) return null;
  return closestPoint.distanceToSquared(ray.origin);
}

/** Returns the entities whose sphere the ray hits, nearest first. */
export function raycastAgainstSpheres(scene: Scene, ray: Ray): Entity[] {
  const hits: Array<{ entity: Entity; distanceSq: number }> = [];
  scene.forEachWithComponent(SphereProxyGeometryComponent, (entity) => {
    const distanceSq = distanceSqToSphere(entity, ray);
    if (distanceSq !== null) hits.push({ entity, distanceSq });
  });
  return hits.sort((a, b) => a.distanceSq - b.distanceSq).map(({ entity }) => entity);
}

/** Merges sphere hits into a caster's hits, nearest first. */
export function sortSphereHitsIntoRaycastHitInterfaceHits(
  _scene: Scene,
  { origin }: Ray,
  sphereEntities: readonly Entity[],
  hits: RaycastHitInterface[],
): void {
  for (const entity of sphereEntities) hits.push(new SphereRaycastHit(entity));
  hits.sort(
    (a, b) =>
      a.getHitPosition(position).distanceToSquared(origin) -
      b.getHitPosition(otherPosition).distanceToSquared(origin),
  );
}

/** Merges sphere hits into a view's hits, nearest first. */
export function sortSphereHitsIntoViewcastHits(
  _scene: Scene,
  { origin }: Ray,
  sphereEntities: readonly Entity[],
  hits: Array<Pick<ViewCastHit, 'id' | 'point'>>,
): void {
  for (const entity of sphereEntities) {
    const point = entity.transform().getWorldTransform(worldTransform).position.clone();
    hits.push({ id: entity.id(), point });
  }
  hits.sort((a, b) => a.point.distanceToSquared(origin) - b.point.distanceToSquared(origin));
}
