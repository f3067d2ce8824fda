import type { NimbrelAPI, Scene } from '#/runtime';
import { DEFAULT_ATMOSPHERE, isAtmosphereKey } from '../atmospherics/AtmosphericsCatalog';
import { AtmosphericsManager } from '../atmospherics/AtmosphericsManager';
import { composerLog } from '../composerLog';

/** Shows the preset that the scene was stored with, or the space's own sky. */
export async function applyStoredAtmosphere({ space }: NimbrelAPI, scene: Scene): Promise<void> {
  const skyUrl = await space.getDefaultSkyTextureURL();
  if (!skyUrl) {
    composerLog.warn('Default skyTextureUrl not found!');
    AtmosphericsManager.SetVisible(scene, false, DEFAULT_ATMOSPHERE);
    return;
  }
  const storedKey = AtmosphericsManager.GetCurrentKey(scene);
  // A preset that has since been removed must not keep the space from opening.
  const key = isAtmosphereKey(storedKey) ? storedKey : DEFAULT_ATMOSPHERE;
  AtmosphericsManager.SetCurrent(scene, skyUrl, key);
  AtmosphericsManager.SetVisible(scene, true, key);
  space.setAtmospherics(key);
}
