import { RENDERED_COMPONENTS } from '#/renderer/componentNames';
import type { DrawnScene } from '#/renderer/DrawnScene';
import type { Studio } from '#/renderer/Entity';
import type { State } from '#/renderer/states';
import { type AssetLib, MaterialAsset, type Scene, type SceneDelta } from '#/runtime';

const RENDERED: ReadonlySet<string> = new Set(RENDERED_COMPONENTS);

/** Defines everything in the library. Its delta misses what an earlier view has already consumed. */
export function defineAssets({ materials, models }: AssetLib, studio: Studio): void {
  for (const { assetDef } of Object.values(materials)) studio.materials.define(assetDef);
  for (const [name, model] of Object.entries(models))
    if (model) studio.assets.defineModel(name, model.assetDef);
}

export function applyAssetDelta(assetLib: AssetLib, studio: Studio, drawn: DrawnScene): void {
  for (const { assetDef } of assetLib.delta().getDirtyOfType(MaterialAsset)) {
    studio.materials.define(assetDef);
    drawn.refreshMaterials(assetDef.type);
  }
}

/** Hands the frame's changed states to the renderer as they are, without copying them. */
export function applySceneDelta(scene: Scene, drawn: DrawnScene): void {
  const delta = scene.delta();
  delta.forEachDeletedContext(({ component: { className }, entityID }) => {
    if (RENDERED.has(className)) drawn.remove(className, entityID);
  });
  put(delta.getAllNewComponents(), drawn);
  put(delta.getAllDirtyComponents(), drawn);
  drawn.setTime(scene.time());
}

function put(blocks: ReturnType<SceneDelta['getAllNewComponents']>, drawn: DrawnScene): void {
  for (const [className, components] of blocks) {
    if (!RENDERED.has(className)) continue;
    for (const component of components)
      drawn.put(className, component.entity().id(), component.state() as State);
  }
}
