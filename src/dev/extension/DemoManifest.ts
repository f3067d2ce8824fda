/*
 * Describes the demo extension to the editor as one plain object that pairs its logic class with
 * the React panel drawn for it; the lazy registration of 'demo' resolves to this object.
 */
import { assetUrl } from '#/core/config/assetUrl';
import type { ExtensionManifest } from '#/editor/contract/ExtensionManifest';
import { DemoExtension } from './DemoExtension';
import { DemoUI } from './DemoUI';

export const DemoManifest: ExtensionManifest<DemoExtension> = {
  extensionName: 'demo',
  entryPoint: DemoExtension,
  uiComponent: DemoUI,
  tutorialHeader: 'Demo',
  tutorialImageSource: assetUrl('/tutorials/tutorial_objects.png'),
  modes: ['AR', 'REMOTE'],
  canSelectObjects: true,
  showAvatarButton: true,
};
