import { RENDERED_COMPONENTS } from '#/renderer/componentNames';
import type { RenderResources } from '#/renderer/Entity';
import type { RenderScene } from '#/renderer/RenderScene';
import type { State } from '#/renderer/states';
import { type AssetLib, MaterialAsset, type Scene, type SceneDelta } from '#/runtime';

const RENDERED: ReadonlySet<string> = new Set(RENDERED_COMPONENTS);

/** Defines everything in the library. Its delta misses what an earlier view has already consumed. */
export function defineAssets({ materials, models }: AssetLib, resources: RenderResources): void {
  for (const { assetDef } of Object.values(materials)) resources.materials.define(assetDef);
  for (const [name, model] of Object.entries(models))
    if (model) resources.assets.defineModel(name, model.assetDef);
}

export function applyAssetDelta(assetLib: AssetLib, resources: RenderResources, drawn: RenderScene): void {
  for (const { assetDef } of assetLib.delta().getDirtyOfType(MaterialAsset)) {
    resources.materials.define(assetDef);
    drawn.refreshMaterials(assetDef.type);
  }
}

/** Hands the frame's changed states to the renderer as they are, without copying them. */
export function applySceneDelta(scene: Scene, drawn: RenderScene): void {
  const delta = scene.delta();
  delta.forEachDeletedContext(({ component: { className }, entityID }) => {
    if (RENDERED.has(className)) drawn.remove(className, entityID);
  });
  put(delta.getAllNewComponents(), drawn);
  put(delta.getAllDirtyComponents(), drawn);
  drawn.setTime(scene.time());
}

function put(blocks: ReturnType<SceneDelta['getAllNewComponents']>, drawn: RenderScene): void {
  for (const [className, components] of blocks) {
    if (!RENDERED.has(className)) continue;
    for (const component of components)
      drawn.setComponent(className, component.entity().id(), component.state() as State);
  }
}
