import type { ExtensionAPI } from '#/editor/contract/ExtensionAPI';
import type { GenericCasterHit } from '#/host/casting/GenericCasterHit';
import { Plane, Ray, Vector3 } from '#/runtime';
import { PaintConstants } from './PaintConstants';

/** The distance of a stroke that begins in the sky, in metres. */
const FALLBACK_DISTANCE = 3;
/** How far a surface may deviate from a plane, in metres. */
const TOLERANCE = 0.2;
/** Keeps strokes in front of the visible surface, which the collision mesh only approximates. */
const SHARE = 0.95;

/**
 * Puts a stroke on the surface where it begins, or in front of what hides that surface. Beyond the surface's edge, the
 * stroke keeps its distance from the camera instead of jumping to what is behind.
 */
export class StrokeDistance {
  private readonly ray = new Ray();
  private readonly point = new Vector3();
  private readonly normal = new Vector3();
  private readonly surface = new Plane();
  /** The distance at which the stroke was last on its surface. */
  private surfaceDistance = 0;
  private distance = 0;
  private hit: GenericCasterHit | undefined;

  constructor(private readonly raycaster: ExtensionAPI['raycaster']) {}

  /** Returns how far along the pointer's ray the stroke is. */
  measure(ray: Ray, isStart: boolean): number {
    if (isStart || !ray.equals(this.ray)) this.cast(this.ray.copy(ray), isStart);
    return SHARE * this.distance;
  }

  private cast(ray: Ray, isStart: boolean): void {
    const { point, normal, surface } = this;
    this.raycaster.castWithRay(ray, this.onHits);
    const { hit } = this;
    if (hit) hit.getHitPosition(point);
    else ray.at(isStart ? FALLBACK_DISTANCE : Number.MAX_SAFE_INTEGER, point);
    if (isStart) surface.setFromNormalAndCoplanarPoint(hit ? hit.getHitNormal(normal) : ray.direction, point);
    const distance = Math.min(point.distanceTo(ray.origin), PaintConstants.MAX_DISTANCE);
    if (Math.abs(surface.distanceToPoint(point)) < TOLERANCE) this.surfaceDistance = distance;
    this.distance = Math.min(distance, this.surfaceDistance);
  }

  /** Casts along a ray call back before they return. */
  private readonly onHits = ([hit]: GenericCasterHit[]): void => {
    this.hit = hit;
  };
}
