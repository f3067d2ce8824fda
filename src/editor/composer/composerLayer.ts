import type { LayerModule } from '#/host/harness/createLayerClient';
import { EXTENSION_FOCUSABLE_CURSOR } from '../manager/ExtensionFocusSelectionHandler';
import { ComposerAssetLib } from './ComposerAssetLib';
import { ComposerController } from './ComposerController';

/** The layer module of the space editor. */
export const composerLayer = {
  layerName: 'Composer',
  controller: ComposerController,
  assetLib: ComposerAssetLib,
} satisfies LayerModule;

/** @public */
export const tests = { ComposerController, EXTENSION_FOCUSABLE_CURSOR };
