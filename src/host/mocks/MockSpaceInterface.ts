import { type MapDataServiceInterface, SpaceCtxImplementation, type SpaceCtxInit } from '#/runtime';

const nothing = async () => null;

/** A map without files. */
export class MockMapDataServiceInterface implements MapDataServiceInterface {
  readonly getPotreeURL = nothing;
  readonly getPLYURLs = nothing;
  readonly getGLTFURLs = nothing;
  readonly getGLTFBinURLs = nothing;
  readonly getGLTFTextureURL = nothing;
  readonly getGLTFTextureURLs = nothing;
  readonly getSkySphereTextureURL = nothing;
  readonly getPhysicsMeshURL = nothing;
  readonly getNexusURL = nothing;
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

  override async getCollisionGeometry() {
    return [];
  }
}
