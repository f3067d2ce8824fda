import type { BufferGeometry } from 'three';
import type { Transform } from '../scene/Transform';

type MaybeURL = string | null | undefined;

/** Provides the URLs of a space's map files. */
export interface MapDataServiceInterface {
  getPotreeURL(): Promise<MaybeURL>;
  getPLYURLs(): Promise<readonly MaybeURL[] | null>;
  /** Indexed by level of detail, like `getGLTFBinURLs`. */
  getGLTFURLs(areReUVed?: boolean): Promise<readonly MaybeURL[] | null>;
  getGLTFBinURLs(areReUVed?: boolean): Promise<readonly MaybeURL[] | null>;
  getGLTFTextureURL(): Promise<MaybeURL>;
  /** Sorted largest first. */
  getGLTFTextureURLs(
    areReUVed?: boolean,
    areCompressed?: boolean,
    maxSize?: number,
  ): Promise<readonly MaybeURL[] | null>;
  getSkySphereTextureURL(): Promise<MaybeURL>;
  /** URL of a PLY file. */
  getPhysicsMeshURL(): Promise<MaybeURL>;
  getNexusURL(): Promise<MaybeURL>;
  getAttachmentList(): Promise<readonly string[] | undefined>;
  getExploreAttachments(): Promise<Readonly<Record<string, string>> | undefined>;
  areReUVedAssetsAvailable(): Promise<boolean>;
  areCompressedAssetsAvailable(): Promise<boolean>;
}

/** Space data provided by the host when opening a space. */
export interface SpaceCtxInit {
  mapID?: string | null;
  spaceID?: string | null;
  creatorID?: string | null;
  /** The room of the space's layer. */
  roomName?: string | null;
  isEditable?: boolean;
  /** The space that this one was remixed from. */
  remixParentID?: string | null;
  /** The crop box as JSON, as stored on the space. */
  crop?: string | null;
  remixParentCrop?: string | null;
  makeRepublishableCb?: (() => void) | null;
}

/** A layer's context for its space. Crop operations are absent if the space cannot be cropped. */
export interface SpaceCtx
  extends Readonly<Omit<SpaceCtxInit, 'crop' | 'remixParentCrop' | 'makeRepublishableCb'>> {
  readonly mapDataService?: MapDataServiceInterface | null;

  /** The raycast target geometry, if any. */
  getCollisionGeometry(): Promise<readonly BufferGeometry[]>;
  getDefaultSkyTextureURL(): Promise<MaybeURL>;
  /** Notifies the host that the space changed and can be republished. */
  makeRepublishable(): void;

  getCurrentAtmospherics(): string;
  setAtmospherics(preset: string): void;
  onAtmosphericsChanged(listener: (preset: string) => void): void;

  updateCrop?(transform: Transform): void;
  onCropUpdate?(listener: (transform: Transform) => void): void;
  hasCropTransform?(): boolean;
  getCropTransform?(out: Transform): Transform;
  hasRemixParentCropTransform?(): boolean;
  getRemixParentCropTransform?(out: Transform): Transform;
  isCropVisible?(): boolean;
  setCropVisible?(isVisible: boolean): void;
  onCropVisibilityChanged?(listener: (isVisible: boolean) => void): void;
}
