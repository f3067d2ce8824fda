import { RENDERED_COMPONENTS } from '#/renderer/componentNames';
import type { RenderResources } from '#/renderer/RenderNode';
import type { RenderScene } from '#/renderer/RenderScene';
import type { State } from '#/renderer/states';
import { type AssetLib, MaterialAsset, type Scene, type SceneDelta } from '#/runtime';

const RENDERED: ReadonlySet<string> = new Set(RENDERED_COMPONENTS);

/** Defines all assets of the library. Its delta omits those that an earlier view has already consumed. */
export function defineAssets({ materials, models }: AssetLib, resources: RenderResources): void {
  for (const { assetDef } of Object.values(materials)) resources.materials.define(assetDef);
  for (const [name, model] of Object.entries(models))
    if (model) resources.assets.defineModel(name, model.assetDef);
}

export function applyAssetDelta(
  assetLib: AssetLib,
  resources: RenderResources,
  renderScene: RenderScene,
): void {
  for (const { assetDef } of assetLib.delta().getDirtyOfType(MaterialAsset)) {
    resources.materials.define(assetDef);
    renderScene.refreshMaterials(assetDef.type);
  }
}

/** Passes the frame's changed component states to the renderer by reference. */
export function applySceneDelta(scene: Scene, renderScene: RenderScene): void {
  const delta = scene.delta();
  delta.forEachDeletedContext(({ component: { className }, entityID }) => {
    if (RENDERED.has(className)) renderScene.remove(className, entityID);
  });
  setComponents(delta.getAllNewComponents(), renderScene);
  setComponents(delta.getAllDirtyComponents(), renderScene);
  renderScene.setTime(scene.time());
}

function setComponents(
  blocks: ReturnType<SceneDelta['getAllNewComponents']>,
  renderScene: RenderScene,
): void {
  for (const [className, components] of blocks) {
    if (!RENDERED.has(className)) continue;
    for (const component of components)
      renderScene.setComponent(className, component.entity().id(), component.state() as State);
  }
}
