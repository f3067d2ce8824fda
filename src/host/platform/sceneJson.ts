import { NATIVE_COMPONENTS } from '#/renderer/componentNames';
import {
  type AssetLib,
  type Component,
  InstancedGeometryComponent,
  MaterialAsset,
  MaterialComponent,
  type Scene,
  type SceneDelta,
} from '#/runtime';

const RENDERED: ReadonlySet<string> = new Set(NATIVE_COMPONENTS);

/** Environment materials that the native view does not render. */
const SKIPPED_MATERIALS: ReadonlySet<unknown> = new Set(['GROUND', 'PHYSICAL_FOG', 'SKYBOX']);

function isSkipped(component: Component): boolean {
  return (
    component.className === MaterialComponent.className &&
    SKIPPED_MATERIALS.has((component as MaterialComponent).state().type)
  );
}

/** Returns the changed material definitions as JSON, or an empty string if none changed. */
export function materialsJson(assetLib: AssetLib): string {
  const changed = assetLib.delta().getDirtyOfType(MaterialAsset);
  if (changed.size === 0) return '';
  return JSON.stringify({ changedMaterials: Array.from(changed, ({ assetDef }) => assetDef) });
}

/** Returns the scene's delta as JSON, by class and entity, with full states. */
export function sceneJson(scene: Scene): string {
  const delta = scene.delta();
  const added = statesJson(delta.getAllNewComponents());
  const changed = statesJson(delta.getAllDirtyComponents());
  const removed = JSON.stringify(deleted(delta));
  return `{"jsonDelta":{"new":${added},"changed":${changed},"deleted":${removed}},"sceneTime":${scene.time()}}`;
}

type ComponentsByClass = ReturnType<SceneDelta['getAllNewComponents']>;

function statesJson(byClass: ComponentsByClass): string {
  let json = '';
  for (const [className, components] of byClass) {
    if (components.size === 0 || !RENDERED.has(className)) continue;
    const write = className === InstancedGeometryComponent.className ? instancesJson : componentsJson;
    json += `${json && ','}"${className}":${write(components, className)}`;
  }
  return `{${json}}`;
}

function componentsJson(components: Iterable<Component>, className: string): string {
  const byEntity: Record<number, unknown> = {};
  const isMaterial = className === MaterialComponent.className;
  for (const component of components) {
    if (!isMaterial || !isSkipped(component)) byEntity[component.entity().id()] = component.state();
  }
  return JSON.stringify(byEntity);
}

/** A stroke that is being painted changes a few of its hundreds of instances per frame. */
function instancesJson(components: Iterable<Component>): string {
  let json = '';
  for (const component of components as Iterable<InstancedGeometryComponent>) {
    json += `${json && ','}"${component.entity().id()}":${component.stateJson()}`;
  }
  return `{${json}}`;
}

function deleted(delta: SceneDelta): Record<string, string[]> {
  const byClass: Record<string, string[]> = {};
  delta.forEachDeletedContext(({ component, entityID }) => {
    const { className } = component;
    if (!RENDERED.has(className) || isSkipped(component)) return;
    byClass[className] ??= [];
    byClass[className].push(String(entityID));
  });
  return byClass;
}
