import { keepLoading } from '#/loading/keepLoading';
import type { NimbrelAPI, Scene } from '#/runtime';
import { DEFAULT_ATMOSPHERE, isAtmosphereKey } from '../atmospherics/AtmosphericsCatalog';
import { AtmosphericsManager } from '../atmospherics/AtmosphericsManager';
import { composerLog } from '../composerLog';

/**
 * Shows the preset that the scene was stored with, or the space's own sky, as soon as that is known. Returns a function
 * that cancels.
 */
export function applyStoredAtmosphere({ space }: NimbrelAPI, scene: Scene): () => void {
  return keepLoading(() => space.getDefaultSkyTextureURL(), {
    onLoaded(skyUrl) {
      if (!skyUrl) {
        composerLog.warn('Default skyTextureUrl not found!');
        AtmosphericsManager.SetVisible(scene, false, DEFAULT_ATMOSPHERE);
        return;
      }
      const storedKey = AtmosphericsManager.GetCurrentKey(scene);
      // A preset that has since been removed must not hide the sky.
      const key = isAtmosphereKey(storedKey) ? storedKey : DEFAULT_ATMOSPHERE;
      AtmosphericsManager.SetCurrent(scene, skyUrl, key);
      AtmosphericsManager.SetVisible(scene, true, key);
      space.setAtmospherics(key);
    },
    onFailed: (error) => composerLog.warn("Could not look up the space's sky", error),
  });
}
