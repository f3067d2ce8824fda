import { DrawnScene } from './DrawnScene';
import type { Studio } from './Entity';
import { listOf, numberOf, recordOf, type State } from './states';

/** Applies the JSON that the game loop sends each frame: changed materials and one scene's delta. */
export class SceneDeltaReader {
  private readonly scenes = new Map<string, DrawnScene>();
  /** The visible scenes. */
  shown: readonly DrawnScene[] = [];

  constructor(
    private readonly studio: Studio,
    private readonly onCreate: (scene: DrawnScene) => void,
  ) {}

  create(room: string, localSystem: string): void {
    this.delete(room);
    const scene = new DrawnScene(this.studio, localSystem);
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
    if (materials) this.readMaterials(recordOf(JSON.parse(materials)));
    const drawn = this.scenes.get(room);
    if (scene && drawn) readScene(recordOf(JSON.parse(scene)), drawn);
  }

  private readMaterials({ changedMaterials }: State): void {
    const types = new Set<string>();
    for (const entry of listOf(changedMaterials)) {
      const definition = recordOf(entry);
      if (typeof definition.type !== 'string') continue;
      this.studio.materials.define(definition);
      types.add(definition.type);
    }
    for (const scene of this.scenes.values()) for (const type of types) scene.refreshMaterials(type);
  }
}

/**
 * Deltas are never resent, so one bad entry must not lose the others. A component may be reported as changed or
 * deleted without ever having been added.
 */
function readScene({ jsonDelta, sceneTime }: State, scene: DrawnScene): void {
  const delta = recordOf(jsonDelta);
  for (const [className, ids] of Object.entries(recordOf(delta.deleted))) {
    for (const id of listOf(ids)) scene.remove(className, Number(id));
  }
  for (const part of [delta.new, delta.changed]) {
    for (const [className, states] of Object.entries(recordOf(part))) {
      for (const [id, state] of Object.entries(recordOf(states)))
        scene.put(className, Number(id), recordOf(state));
    }
  }
  scene.setTime(numberOf(sceneTime, 0));
}
