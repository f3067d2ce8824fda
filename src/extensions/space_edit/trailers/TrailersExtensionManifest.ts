import { assetUrl } from '#/core/config/assetUrl';
import type { ExtensionManifest } from '#/editor/contract/ExtensionManifest';
import { TrailersExtension } from './TrailersExtension';
import { TrailersUI } from './TrailersUI';

export const TrailersExtensionManifest: ExtensionManifest<TrailersExtension> = {
  extensionName: 'trailers',
  uiName: 'Trailers',
  entryPoint: TrailersExtension,
  uiComponent: TrailersUI,
  tutorialImageSource: assetUrl('tutorials/tutorial_trailers.png'),
  tutorialHeader: 'Trailers Tips',
  modes: ['REMOTE'],
};
