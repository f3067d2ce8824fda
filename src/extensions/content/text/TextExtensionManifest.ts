import type { ExtensionManifest } from '#/editor/contract/ExtensionManifest';
import { TextExtension } from './TextExtension';
import { TextUI } from './TextUI';

export const TextExtensionManifest: ExtensionManifest<TextExtension> = {
  extensionName: 'text',
  entryPoint: TextExtension,
  uiComponent: TextUI,
  modes: ['AR', 'REMOTE'],
};
