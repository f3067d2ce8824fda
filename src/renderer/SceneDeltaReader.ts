import type { RenderResources } from './RenderNode';
import { RenderScene } from './RenderScene';
import { arrayOf, numberOf, objectOf, type State } from './states';

/** Applies the JSON that the game loop sends each frame: changed materials and one scene's delta. */
export class SceneDeltaReader {
  private readonly scenes = new Map<string, RenderScene>();
  /** The visible scenes. */
  shown: readonly RenderScene[] = [];

  constructor(
    private readonly resources: RenderResources,
    private readonly onCreate: (scene: RenderScene) => void,
  ) {}

  create(room: string, localSystem: string): void {
    this.delete(room);
    const scene = new RenderScene(this.resources, localSystem);
    this.scenes.set(room, scene);
    this.onCreate(scene);
    this.shown = [...this.shown, scene];
  }

  delete(room: string): void {
    const scene = this.scenes.get(room);
    if (!scene) return;
    this.setShown(room, false);
    this.scenes.delete(room);
    scene.dispose();
  }

  setShown(room: string, shown: boolean): void {
    const scene = this.scenes.get(room);
    if (!scene) return;
    scene.setShown(shown);
    this.shown = this.shown.filter((other) => other !== scene);
    if (shown) this.shown = [...this.shown, scene];
  }

  /** An empty string means no change. Updates for an unknown room are ignored. */
  update(room: string, materials: string, scene: string): void {
    if (materials) this.readMaterials(objectOf(JSON.parse(materials)));
    const target = this.scenes.get(room);
    if (scene && target) readScene(objectOf(JSON.parse(scene)), target);
  }

  private readMaterials({ changedMaterials }: State): void {
    const types = new Set<string>();
    for (const entry of arrayOf(changedMaterials)) {
      const definition = objectOf(entry);
      if (typeof definition.type !== 'string') continue;
      this.resources.materials.define(definition);
      types.add(definition.type);
    }
    for (const scene of this.scenes.values()) for (const type of types) scene.refreshMaterials(type);
  }
}

/**
 * Deltas are never resent, so one bad entry must not lose the others. A component may be reported as changed or
 * deleted without ever having been added.
 */
function readScene({ jsonDelta, sceneTime }: State, scene: RenderScene): void {
  const delta = objectOf(jsonDelta);
  for (const [className, ids] of Object.entries(objectOf(delta.deleted))) {
    for (const id of arrayOf(ids)) scene.remove(className, Number(id));
  }
  for (const section of [delta.new, delta.changed]) {
    for (const [className, states] of Object.entries(objectOf(section))) {
      for (const [id, state] of Object.entries(objectOf(states)))
        scene.setComponent(className, Number(id), objectOf(state));
    }
  }
  scene.setTime(numberOf(sceneTime, 0));
}
