import { keepLoading } from '#/loading/keepLoading';
import type { NimbrelAPI, Ray, ScreenPoint, ViewCastHit, ViewUtils } from '#/runtime';
import { log } from '#/runtime/logging/log';
import { createThreeMeshRaycaster } from './createThreeMeshRaycaster';
import { GenericCasterHit } from './GenericCasterHit';
import { GenericCasterRaycastTypes, RaycastParams } from './RaycastParams';
import { sortWorldcastHitsByAlignment } from './sortWorldcastHitsByAlignment';
import type { ThreeMeshRayCaster } from './ThreeMeshRayCaster';
import { Worldcaster } from './Worldcaster';
import { WorldcastFlags } from './worldcastFlags';

const { WorldCast, ViewCast, PhysicsCast } = GenericCasterRaycastTypes;
const NONE: readonly ViewCastHit[] = [];

/** Casts through a screen point or along a ray. */
export class GenericCaster {
  private readonly viewUtils: ViewUtils;
  private readonly worldcaster: Worldcaster;
  /** Null until the collision mesh has loaded, and always in a space without one. */
  private meshCaster: ThreeMeshRayCaster | null = null;
  private readonly cancelLoading: () => void;

  constructor({
    viewUtils,
    inputEmitter,
    ar,
    space,
  }: Pick<NimbrelAPI, 'viewUtils' | 'inputEmitter' | 'ar'> & Partial<Pick<NimbrelAPI, 'space'>>) {
    this.viewUtils = viewUtils;
    this.worldcaster = new Worldcaster(inputEmitter, ar);
    this.cancelLoading = keepLoading(() => createThreeMeshRaycaster(inputEmitter, space), {
      onLoaded: (caster) => {
        this.meshCaster = caster;
      },
      onFailed: (error) => log.error('Could not load the collision mesh; raycasts ignore it', error),
    });
  }

  /** Ends the attempts to load the collision mesh. */
  dispose(): void {
    this.cancelLoading();
  }

  /**
   * Reports view hits, then the collision mesh hit, then world hits. The callback runs synchronously, unless the
   * world is queried: then it runs when AR tracking responds.
   */
  cast(
    point: ScreenPoint,
    callback: (hits: GenericCasterHit[]) => void,
    { type }: RaycastParams = RaycastParams.All,
  ): void {
    const hits: GenericCasterHit[] = [];
    if (type & ViewCast) add(hits, ViewCast, this.viewUtils.viewcast(point));
    if (type & PhysicsCast) add(hits, PhysicsCast, this.meshCaster?.raycast(point));
    if (!(type & WorldCast)) {
      callback(hits);
      return;
    }
    const flags = WorldcastFlags.ExistingPlaneUsingGeometry | WorldcastFlags.FeaturePoint;
    this.worldcaster.cast(point, flags, (worldHits) => {
      for (const hit of sortWorldcastHitsByAlignment(worldHits)) {
        hits.push(new GenericCasterHit(WorldCast, hit));
      }
      callback(hits);
    });
  }

  castWithRay(ray: Ray, callback: (hits: GenericCasterHit[]) => void, params?: RaycastParams): void {
    callback(this.castWithRayHits(ray, params));
  }

  /** Never queries the real world. `maxDistance` applies only to the collision mesh. */
  castWithRayHits(ray: Ray, { type, maxDistance }: RaycastParams = RaycastParams.All): GenericCasterHit[] {
    const hits: GenericCasterHit[] = [];
    if (type & ViewCast) add(hits, ViewCast, this.viewUtils.viewcastWithRay(ray));
    if (type & PhysicsCast) {
      const meshHits = this.meshCaster?.raycastWithRay(ray) ?? NONE;
      add(
        hits,
        PhysicsCast,
        meshHits.filter(({ point }) => point.distanceTo(ray.origin) < maxDistance),
      );
    }
    return hits;
  }
}

function add(hits: GenericCasterHit[], type: number, found: readonly ViewCastHit[] | null | undefined): void {
  for (const hit of found ?? NONE) hits.push(new GenericCasterHit(type, hit));
}
