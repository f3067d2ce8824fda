import type { ExtensionManifest } from '#/editor/contract/ExtensionManifest';
import { PaintAssetLib } from './PaintAssetLib';
import { PaintExtension } from './PaintExtension';
import { PaintUI } from './PaintUI';

export const PaintExtensionManifest: ExtensionManifest<PaintExtension> = {
  extensionName: 'paint',
  entryPoint: PaintExtension,
  uiComponent: PaintUI,
  assetLib: PaintAssetLib,
  modes: ['AR', 'REMOTE', 'VR'],
};
