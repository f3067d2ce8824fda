import { assetUrl } from '#/core/config/assetUrl';
import type { ExtensionManifest } from '#/editor/contract/ExtensionManifest';
import { GLTF_PLACER_NAME, GLTFPlacerExtension } from './GLTFPlacerExtension';
import { GLTFPlacerUI } from './GLTFPlacerUI';

export const GLTFPlacerManifest: ExtensionManifest<GLTFPlacerExtension> = {
  extensionName: GLTF_PLACER_NAME,
  uiName: 'Objects',
  entryPoint: GLTFPlacerExtension,
  uiComponent: GLTFPlacerUI,
  tutorialImageSource: assetUrl('tutorials/tutorial_objects.png'),
  tutorialHeader: 'Edit Object',
  modes: ['AR', 'REMOTE'],
  canSelectObjects: true,
};
