import { NATIVE_COMPONENTS } from '#/renderer/componentNames';
import {
  type AssetLib,
  type Component,
  MaterialAsset,
  MaterialComponent,
  type Scene,
  type SceneDelta,
} from '#/runtime';

const RENDERED: ReadonlySet<string> = new Set(NATIVE_COMPONENTS);

/** Materials of surroundings that only other views have. */
const LEFT_OUT_MATERIALS: ReadonlySet<unknown> = new Set(['GROUND', 'PHYSICAL_FOG', 'SKYBOX']);

function isLeftOut(component: Component): boolean {
  return (
    component.className === MaterialComponent.className &&
    LEFT_OUT_MATERIALS.has((component as MaterialComponent).state().type)
  );
}

/** The definitions of the materials that changed. Empty: none did. */
export function materialsJson(assetLib: AssetLib): string {
  const changed = assetLib.delta().getDirtyOfType(MaterialAsset);
  if (changed.size === 0) return '';
  return JSON.stringify({ changedMaterials: Array.from(changed, ({ assetDef }) => assetDef) });
}

/** What changed in the scene since the last frame, by class and entity, with whole states. */
export function sceneJson(scene: Scene): string {
  const delta = scene.delta();
  return JSON.stringify({
    jsonDelta: {
      new: states(delta.getAllNewComponents()),
      changed: states(delta.getAllDirtyComponents()),
      deleted: deleted(delta),
    },
    sceneTime: scene.time(),
  });
}

type Blocks = ReturnType<SceneDelta['getAllNewComponents']>;

function states(blocks: Blocks): Record<string, Record<number, unknown>> {
  const byClass: Record<string, Record<number, unknown>> = {};
  for (const [className, components] of blocks) {
    if (components.size === 0 || !RENDERED.has(className)) continue;
    const byEntity: Record<number, unknown> = {};
    for (const component of components) {
      if (!isLeftOut(component)) byEntity[component.entity().id()] = component.state();
    }
    byClass[className] = byEntity;
  }
  return byClass;
}

function deleted(delta: SceneDelta): Record<string, string[]> {
  const byClass: Record<string, string[]> = {};
  delta.forEachDeletedContext(({ component, entityID }) => {
    const { className } = component;
    if (!RENDERED.has(className) || isLeftOut(component)) return;
    byClass[className] ??= [];
    byClass[className].push(String(entityID));
  });
  return byClass;
}
