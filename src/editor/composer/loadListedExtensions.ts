import { getExtensionsList } from '#/core/flags/ComposerFlags';
import { type NimbrelAPI, type Scene, ViewModes } from '#/runtime';
import { composerLog } from '../composerLog';
import type { ExtensionManifest } from '../contract/ExtensionManifest';
import { ExtensionModes } from '../contract/ExtensionModes';
import { BALL_GAME_EXTENSION, type ExtensionManager } from '../manager/ExtensionManager';
import { shouldAutofocusBriskoExtension } from '../manager/extensionRegistry';
import { ComposerAssetLib } from './ComposerAssetLib';

/** Loads the extensions that the flags and the layer settings name, then focuses one if there is a clear choice. */
export async function loadListedExtensions(
  manager: ExtensionManager,
  api: NimbrelAPI,
  scene: Scene,
): Promise<void> {
  const lists = [api.flagsManager.getValues().editorExtensions, api.layerSettings.extensions];
  for (const name of new Set(getExtensionsList({ editorExtensions: lists.join(',') }))) {
    const skipReason = getSkipReason(await manager.getExtensionManifest(name), api);
    if (skipReason) {
      composerLog.debug(`skipping extension ${skipReason}: ${name}`);
      continue;
    }
    const manifest = await manager.addExtension(name);
    for (const { assetDef } of Object.values(manifest?.assetLib?.materials ?? {})) {
      ComposerAssetLib.addMaterial(assetDef);
    }
  }
  composerLog.debug(`Enabled extensions: ${JSON.stringify(manager.getActiveExtensions())}`);

  const [candidate, ...others] = getAutofocusCandidates(manager, scene);
  if (candidate && others.length === 0) manager.setFocus(candidate);
}

function getSkipReason({ blockNonOwners, modes }: ExtensionManifest, api: NimbrelAPI): string | null {
  if (blockNonOwners && !api.layerSettings.canEdit) return 'that requires owner permissions';
  if (api.viewMode() === ViewModes.AR && !modes.includes('AR')) return 'unsupported in AR';
  if (api.layout() === 'VR' && !modes.includes('VR')) return 'unsupported in VR';
  if (api.viewMode() === ViewModes.REMOTE && !modes.includes('REMOTE')) return 'unsupported in Remote';
  return null;
}

function getAutofocusCandidates(manager: ExtensionManager, scene: Scene): string[] {
  if (shouldAutofocusBriskoExtension(scene)) return [BALL_GAME_EXTENSION];
  if (manager.mode() !== ExtensionModes.Play) return [];
  const loaded = manager.loadedExtensions();
  return manager
    .getActiveExtensions()
    .filter((name) => loaded.size === 1 || loaded.get(name)?.manifest.autoFocusOnLoad);
}
