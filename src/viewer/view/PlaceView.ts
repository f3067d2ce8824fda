import {
  BackSide,
  Box3,
  BoxGeometry,
  type BufferGeometry,
  Color,
  FrontSide,
  Mesh,
  MeshBasicMaterial,
  type Ray,
  Scene,
  Vector3,
} from 'three';
import type { MeshBVH } from 'three-mesh-bvh';
import { loadPlaceMesh, type PlaceMesh } from '#/renderer/loadPlaceMesh';
import type { Stage } from '#/renderer/Stage';
import { clamp, type SpaceCtx } from '#/runtime';
import { log } from '../log';
import { takePreloadedPlace } from '../preloadedPlace';
import { Crop } from './Crop';

/** What lights placed objects from where the place has no surface. */
const DAYLIGHT = new Color(0.75, 0.8, 0.9);
const LIGHT_STRENGTH = 1.3;
/** The share of white in the light from the place, which keeps the colours of objects clear in a dark room. */
const FILL_LIGHT = 0.35;
/** Half the width of the area with shadows, in metres. */
const SHADOW_REACH = { min: 4, max: 12 };

/** The captured place of a space: its mesh, its crop, and the light that it gives to what is placed in it. */
export class PlaceView {
  /** Of what the crop leaves of the mesh. */
  readonly bounds = new Box3();
  private readonly crop: Crop;
  private current: PlaceMesh | undefined;
  private urls: string[] = [];
  private collision: BufferGeometry | undefined;
  private lightOrigin: Vector3 | undefined;
  private areBoundsStale = false;
  private isDisposed = false;

  constructor(
    private readonly stage: Stage,
    private readonly space: SpaceCtx,
  ) {
    stage.setShadowsEnabled(false);
    this.crop = new Crop(space, () => {
      stage.needsRender = true;
      this.areBoundsStale = true;
    });
  }

  async loadCoarsest(): Promise<void> {
    const urls = (await this.space.mapDataService?.getGLTFURLs()) ?? [];
    this.urls = urls.flatMap((url) => url || []);
    const coarsest = this.urls.at(-1);
    if (!coarsest) throw new Error('The map has no mesh');
    this.show(await loadPlaceMesh(coarsest, this.crop.uniforms, await takePreloadedPlace(coarsest)));
    this.measure();
  }

  /** Loads what can wait for the first frame. Objects are lit as the place looks from `lightOrigin`. */
  refine(lightOrigin: Vector3): void {
    this.lightOrigin = lightOrigin;
    const [finest, coarser] = this.urls;
    this.space.getCollisionGeometry().then(
      ([geometry]) => {
        this.collision = geometry;
      },
      (error) => log.warn('Without its collision mesh, the place hides nothing from casts', error),
    );
    if (!finest || !coarser) return;
    loadPlaceMesh(finest, this.crop.uniforms).then(
      (mesh) => this.show(mesh),
      (error) => log.warn('The place stays at its coarsest level', error),
    );
  }

  /** Called before each frame. Lighting and shadows cost time, so they wait until an object needs them. */
  update(hasObjects: boolean, hasShadows: boolean): void {
    if (!this.current) return;
    this.current.mesh.receiveShadow = hasShadows;
    if (hasShadows) this.stage.setShadowsEnabled(true);
    if (hasObjects && !this.stage.scene.environment) this.light();
    // Not while the crop box is being dragged: measuring visits every vertex.
    if (this.areBoundsStale && !this.crop.uniforms.showsCutAway.value) this.measure();
  }

  isInsideCrop(point: Vector3): boolean {
    return this.crop.contains(point);
  }

  /** The distance along the ray to the first visible surface; infinite without one. */
  distanceAlong(ray: Ray): number {
    let nearest = Number.POSITIVE_INFINITY;
    for (const { point, distance } of (this.collision?.boundsTree as MeshBVH | undefined)?.raycast(
      ray,
      FrontSide,
    ) ?? []) {
      if (distance < nearest && this.crop.contains(point)) nearest = distance;
    }
    return nearest;
  }

  dispose(): void {
    this.isDisposed = true;
    if (this.current) disposeMesh(this.current);
    this.current = undefined;
  }

  private show(next: PlaceMesh): void {
    if (this.isDisposed) {
      disposeMesh(next);
      return;
    }
    if (this.current) disposeMesh(this.current);
    this.current = next;
    this.stage.add(next.mesh);
  }

  private light(): void {
    if (!this.current || !this.lightOrigin) return;
    const surroundings = new Scene().add(this.current.mesh.clone());
    surroundings.background = DAYLIGHT;
    const fill = new Mesh(
      new BoxGeometry(),
      new MeshBasicMaterial({ side: BackSide, transparent: true, opacity: FILL_LIGHT, depthTest: false }),
    );
    this.bounds.clampPoint(this.lightOrigin, fill.position);
    this.stage.setEnvironment(surroundings.add(fill), fill.position, LIGHT_STRENGTH);
    fill.geometry.dispose();
    fill.material.dispose();
  }

  private measure(): void {
    this.areBoundsStale = false;
    const positions = this.current?.mesh.geometry.getAttribute('position');
    if (!positions) return;
    const point = new Vector3();
    const whole = new Box3();
    this.bounds.makeEmpty();
    for (let i = 0; i < positions.count; i++) {
      whole.expandByPoint(point.fromBufferAttribute(positions, i));
      if (this.crop.contains(point)) this.bounds.expandByPoint(point);
    }
    if (this.bounds.isEmpty()) this.bounds.copy(whole);
    const { x, z } = this.bounds.getSize(point);
    const reach = clamp(Math.hypot(x, z) / 2, SHADOW_REACH.min, SHADOW_REACH.max);
    this.stage.setShadowArea(this.bounds.getCenter(new Vector3()), reach);
  }
}

function disposeMesh({ mesh, textures }: PlaceMesh): void {
  mesh.removeFromParent();
  for (const resource of [mesh.geometry, ...mesh.material, ...textures]) resource.dispose();
  for (const { image } of textures) if (image instanceof ImageBitmap) image.close();
}
