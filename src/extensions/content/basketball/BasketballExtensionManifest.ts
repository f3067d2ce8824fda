import type { ExtensionManifest } from '#/editor/contract/ExtensionManifest';
import { BasketballExtension } from './BasketballExtension';
import { BasketballUI } from './BasketballUI';

export const BasketballExtensionManifest: ExtensionManifest<BasketballExtension> = {
  extensionName: 'basketball',
  entryPoint: BasketballExtension,
  uiComponent: BasketballUI,
  modes: ['AR', 'REMOTE'],
  showAvatarButton: true,
};
