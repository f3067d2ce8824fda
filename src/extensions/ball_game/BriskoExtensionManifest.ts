import type { ExtensionManifest } from '#/editor/contract/ExtensionManifest';
import { BriskoExtension } from './BriskoExtension';
import { BriskoUI } from './ui/BriskoUI';

export const BriskoExtensionManifest: ExtensionManifest<BriskoExtension> = {
  extensionName: 'brisko',
  uiName: 'Brisko',
  entryPoint: BriskoExtension,
  uiComponent: BriskoUI,
  modes: ['REMOTE'],
  canSelectObjects: true,
};
