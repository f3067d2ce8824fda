import { assetUrl } from '#/core/config/assetUrl';
import type { ExtensionManifest } from '#/editor/contract/ExtensionManifest';
import { MeshCropExtension } from './MeshCropExtension';
import { MeshCropUI } from './MeshCropUI';

export const MeshCropExtensionManifest: ExtensionManifest<MeshCropExtension> = {
  extensionName: 'mesh-crop',
  uiName: 'Crop',
  entryPoint: MeshCropExtension,
  uiComponent: MeshCropUI,
  tutorialImageSource: assetUrl('tutorials/tutorial_crop.png'),
  tutorialHeader: 'Crop Controls',
  modes: ['REMOTE'],
  blockNonOwners: true,
};
