import { type BufferGeometry, Mesh } from 'three';
import { PLYLoader } from 'three/examples/jsm/loaders/PLYLoader.js';
import { acceleratedRaycast, MeshBVH } from 'three-mesh-bvh';
import { fetchFile } from '#/loading/fetchFile';
import { FinalFailure, isFinalFailure, parsing } from '#/loading/keepLoading';
import { loadOnce } from '#/loading/loadOnce';
import { log } from '../logging/log';
import { Transform } from '../scene/Transform';
import { DummySpaceCtxImplementation } from './DummySpaceCtxImplementation';
import { parseCropRecord } from './parseCropRecord';
import type { MapDataServiceInterface, SpaceCtxInit } from './SpaceCtx';

// Global patch: meshes with a `boundsTree` use it for raycasting.
Mesh.prototype.raycast = acceleratedRaycast;

const CROP_UPDATED = 'updateCrop';
const CROP_VISIBILITY_CHANGED = 'updateCropVisible';

/** A space context backed by map data. */
export class SpaceCtxImplementation extends DummySpaceCtxImplementation {
  private cropTransform: Transform | null;
  private readonly remixParentCropTransform: Transform | null;
  private cropVisible = false;
  private readonly loadCollisionGeometry = loadOnce(() => this.getCollisionGeometryImpl());
  private skyTextureURL: string | null | undefined;

  constructor(
    description: SpaceCtxInit = {},
    override readonly mapDataService: MapDataServiceInterface | null = null,
    private readonly cropEnabled = false,
  ) {
    super(description);
    const crop = parseCropRecord(description.crop);
    this.cropTransform = crop?.shape === 'BOX' ? crop.transform : null;
    this.remixParentCropTransform = parseCropRecord(description.remixParentCrop)?.transform ?? null;
  }

  /** Loaded once. After a failure the next call loads again. */
  override getCollisionGeometry(): Promise<readonly BufferGeometry[]> {
    return this.loadCollisionGeometry();
  }

  async getCollisionGeometryImpl(): Promise<BufferGeometry[]> {
    try {
      const url = await this.mapDataService?.getPhysicsMeshURL();
      if (!url) return [];
      const geometry = await this.load(url);
      geometry.boundsTree = new MeshBVH(geometry);
      return [geometry];
    } catch (error) {
      if (!isFinalFailure(error)) throw error;
      log.warn('Could not get physics mesh', error);
      return [];
    }
  }

  /** Fetches and parses a PLY file. */
  async load(url: string): Promise<BufferGeometry> {
    const file = await (await fetchFile(url)).arrayBuffer();
    return parsing(url, () => new PLYLoader().parse(file));
  }

  override async getDefaultSkyTextureURL(): Promise<string | null | undefined> {
    if (this.skyTextureURL) return this.skyTextureURL;
    if (!this.mapDataService) throw new FinalFailure('No map data service');
    this.skyTextureURL = await this.mapDataService.getSkySphereTextureURL();
    return this.skyTextureURL;
  }

  // With cropping disabled, the space behaves as if it had no crop.

  updateCrop(transform: Transform): void {
    if (!this.cropEnabled) return;
    this.cropTransform ??= new Transform();
    this.cropTransform.copy(transform);
    this.events.emit(CROP_UPDATED, transform);
  }

  onCropUpdate(listener: (transform: Transform) => void): void {
    if (this.cropEnabled) this.events.on(CROP_UPDATED, listener);
  }

  hasCropTransform(): boolean {
    return this.cropEnabled && this.cropTransform !== null;
  }

  getCropTransform(out: Transform): Transform {
    return this.cropEnabled && this.cropTransform ? out.copy(this.cropTransform) : out;
  }

  hasRemixParentCropTransform(): boolean {
    return this.cropEnabled && this.remixParentCropTransform !== null;
  }

  getRemixParentCropTransform(out: Transform): Transform {
    return this.cropEnabled && this.remixParentCropTransform ? out.copy(this.remixParentCropTransform) : out;
  }

  isCropVisible(): boolean {
    return this.cropVisible;
  }

  setCropVisible(isVisible: boolean): void {
    if (!this.cropEnabled || this.cropVisible === isVisible) return;
    this.cropVisible = isVisible;
    this.events.emit(CROP_VISIBILITY_CHANGED, isVisible);
  }

  onCropVisibilityChanged(listener: (isVisible: boolean) => void): void {
    if (this.cropEnabled) this.events.on(CROP_VISIBILITY_CHANGED, listener);
  }
}
