import { assetUrl } from '#/core/config/assetUrl';
import { AssetLib } from '#/runtime';
import GLTFModels from '../assets/GLTFModels.json';

const CUBE_FACES = ['posx', 'negx', 'posy', 'negy', 'posz', 'negz'];

/** The asset library that all Composer layers share. Extensions add their materials to it when they load. */
export const ComposerAssetLib = new AssetLib({
  models: {
    default: JSON.parse(GLTFModels.placeholder),
    spatialTargetSelected: JSON.parse(GLTFModels.spatialTargetSelected),
    spatialTargetUnSelected: JSON.parse(GLTFModels.spatialTargetUnSelected),
  },
  environmentCubeTexture: {
    uri: CUBE_FACES.map((face) => assetUrl(`/environment/environment_${face}.jpg`)),
    isCubeTexture: true,
  },
});
