/*
 * Provides a space context whose map lookups succeed but find nothing. The defaults allow it to be
 * created without arguments, while a test can pass its own space data or map service.
 */
import { type MapDataServiceInterface, SpaceCtxImplementation, type SpaceCtxInit } from '#/runtime';

/**
 * Null stands for an absent file, so callers take their path for missing data rather than their
 * error path.
 */
const resolveNull = async () => null;

/** A map without files. */
export class MockMapDataServiceInterface implements MapDataServiceInterface {
  readonly getPotreeURL = resolveNull;
  readonly getPLYURLs = resolveNull;
  readonly getGLTFURLs = resolveNull;
  readonly getGLTFBinURLs = resolveNull;
  readonly getGLTFTextureURL = resolveNull;
  readonly getGLTFTextureURLs = resolveNull;
  readonly getSkySphereTextureURL = resolveNull;
  readonly getPhysicsMeshURL = resolveNull;
  readonly getNexusURL = resolveNull;
  /**
   * Creates a new array for each call, so a caller may change the result without affecting others.
   */
  readonly getAttachmentList = async () => [];
  readonly getExploreAttachments = async () => ({});
  readonly areReUVedAssetsAvailable = async () => false;
  readonly areCompressedAssetsAvailable = async () => false;
}

/** A space in which nothing can be hit. */
export class MockSpaceInterface extends SpaceCtxImplementation {
  constructor(
    space: SpaceCtxInit = {},
    mapDataService: MapDataServiceInterface = new MockMapDataServiceInterface(),
    cropEnabled = false,
  ) {
    super(space, mapDataService, cropEnabled);
  }

  /**
   * Replaces the inherited lookup, so no collision geometry is derived from the map service.
   */
  override async getCollisionGeometry() {
    return [];
  }
}
