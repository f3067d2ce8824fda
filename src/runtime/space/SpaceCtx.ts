import type { BufferGeometry } from 'three';
import type { Transform } from '../scene/Transform';

type Address = string | null | undefined;

/** Where the files of a space's map lie. */
export interface MapDataServiceInterface {
  getPotreeURL(): Promise<Address>;
  getPLYURLs(): Promise<readonly Address[] | null>;
  /** By level of detail, like the buffers. */
  getGLTFURLs(areReUVed?: boolean): Promise<readonly Address[] | null>;
  getGLTFBinURLs(areReUVed?: boolean): Promise<readonly Address[] | null>;
  getGLTFTextureURL(): Promise<Address>;
  /** The largest first. */
  getGLTFTextureURLs(
    areReUVed?: boolean,
    areCompressed?: boolean,
    maxSize?: number,
  ): Promise<readonly Address[] | null>;
  getSkySphereTextureURL(): Promise<Address>;
  /** Of a PLY file. */
  getPhysicsMeshURL(): Promise<Address>;
  getNexusURL(): Promise<Address>;
  getAttachmentList(): Promise<readonly string[] | undefined>;
  getExploreAttachments(): Promise<Readonly<Record<string, string>> | undefined>;
  areReUVedAssetsAvailable(): Promise<boolean>;
  areCompressedAssetsAvailable(): Promise<boolean>;
}

/** What a host knows of a space when it opens it. */
export interface SpaceCtxInit {
  mapID?: string | null;
  spaceID?: string | null;
  creatorID?: string | null;
  /** The room of the space's layer. */
  roomName?: string | null;
  isEditable?: boolean;
  /** The space that this one was made from. */
  remixParentID?: string | null;
  /** The box that the space is cut to, as the space's record holds it. */
  crop?: string | null;
  remixParentCrop?: string | null;
  makeRepublishableCb?: (() => void) | null;
}

/** What a layer knows of the space that it runs in. A space that cannot be cropped lacks those operations. */
export interface SpaceCtx
  extends Readonly<Omit<SpaceCtxInit, 'crop' | 'remixParentCrop' | 'makeRepublishableCb'>> {
  readonly mapDataService?: MapDataServiceInterface | null;

  /** What casts can hit: nothing, or one geometry. */
  getCollisionGeometry(): Promise<readonly BufferGeometry[]>;
  getDefaultSkyTextureURL(): Promise<Address>;
  /** Tells the host that the space changed, so that it can be published again. */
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
